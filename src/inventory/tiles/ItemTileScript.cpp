/*
 * Draws an item's icon with its count in a chosen place and handles taps on it. Populate stores
 * the reward and the options, resets earlier overrides, then sets the picture, the stars, the
 * count and whether the tile can be tapped. Overrides of colour or text therefore belong after it.
 * The prefix and the suffix are kept instead, and take effect when the next Populate writes the
 * count.
 */
#include "inventory/tiles/ItemTileScript.h"

#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/ItemIcons.h"
#include "inventory/tiles/ItemInfo.h"
#include "resources/loading/QelResourceManager.h"
#include "roster/tiles/TileButton.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr std::string_view templateName = "all_item_tile";
/// The amount of this currency is a percentage of health.
constexpr std::string_view feudHealthId = "FF_LootBox_Health";

/// The offsets from the tile's middle, in hundredths of its size.
struct CountLayout {
    Vec2 count{0};
    Vec2 image{0};
};

// A positive y points up: Below puts the count 45 hundredths under the middle and lifts the
// picture by 15. Overlapping and XP leave the picture in place, and InStack and None move nothing.
CountLayout GetLayout(ItemNumberOrientation orientation) {
    using enum ItemNumberOrientation;
    switch (orientation) {
    case Below: return {{0, -45}, {0, 15}};
    case Above: return {{0, 45}, {0, -15}};
    case OnRight: return {{60, 0}, {-15, 0}};
    case OnLeft: return {{-60, 0}, {15, 0}};
    case Overlapping: return {{0, -38}};
    case XP: return {{-10, -40.5f}};
    default: return {};
    }
}

void FillSample(ItemTileScript& tile) {
    tile.Populate(RewardEntry("HardCurrency", 250), ItemNumberOrientation::Overlapping);
    // This has to follow Populate, which hides the badge.
    tile.ShowXtra(50);
}

}  // namespace

SCREEN("all_item_tile", ItemTileScript, FillSample);

Ref<ItemTileScript> ItemTileScript::CreateItemTile(Ref<SceneObject> parent) {
    return Instantiate(UITemplates::RequireTemplateComponent<ItemTileScript>(templateName), parent);
}

void ItemTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, suppressStars, noRedirect, itemImage, posterEdge, numAmountText, stackSpawner, rarityStars, lootCrates,
           lootCrateEmptyColor, xtraAmountText);
    ACTIONS(f, OnClickItem);
}

void ItemTileScript::OnCreate() {
    // Keeps the label's first colour, so that Populate can undo OverrideTextColor. It must run
    // before the first Populate.
    countColor = numAmountText->GetColor();
}

void ItemTileScript::Populate(const RewardEntry& entry, ItemNumberOrientation orientation, ItemTileOptions options) {
    rewardEntry = entry;
    // The options are moved away here, so the code below has to read tileOptions. ShowIcon also
    // needs both members set.
    tileOptions = std::move(options);
    ShowIcon();
    // The default effect is None, so this clears an earlier effect along with the tint.
    OverrideImageColor(Color::White());
    OverrideTextColor(countColor);
    ShowLootCrates({});
    xtraAmountText->GetObject().GetParent()->SetActive(false);

    const PosterData* poster = entry.ItemRewarded.Poster;
    rarityStars->GetObject().SetActive(poster && poster->WrestlerToRecruit && !suppressStars);
    posterEdge->GetObject().SetActive(poster && !tileOptions.spriteOverride);
    if (poster) rarityStars->SetStars(poster->Rarity);

    const bool isOverridden = tileOptions.itemCountOverride != -1;
    const int count = isOverridden ? tileOptions.itemCountOverride : entry.Amount;
    // A plain amount of 1 shows no number and 2 shows "x2", whereas an override of 1 is shown. An
    // override of 0 hides the count.
    const bool showsCount = count >= (isOverridden ? 1 : 2);
    PlaceCount(showsCount ? orientation : ItemNumberOrientation::None, showsCount ? WriteCount(count) : "");

    // The same conditions decide in OnClickItem what a tap does; change both together, or a tile
    // may accept taps that do nothing.
    SetTappable(*this, tileOptions.onClick || (entry.HasItem() && !tileOptions.suppressInfo));
}

void ItemTileScript::Populate(const InventoryItem& item, ItemNumberOrientation orientation, int count,
                              Callback<Ref<SceneObject>> onClick) {
    // The count goes in as the reward's amount, not as an override, so a count of 1 is not
    // written.
    Populate(RewardEntry(item, count), orientation, {.onClick = std::move(onClick)});
}

void ItemTileScript::ShowIcon() {
    itemImage->GetObject().SetActive(rewardEntry.HasItem() || tileOptions.spriteOverride);
    if (!tileOptions.spriteOverride) return ItemIcons::LoadTileIcon(itemImage, rewardEntry);
    // This path bypasses LoadTileIcon, so it has to clear the loading icon and enable the image
    // itself.
    QelResourceManager::Instance()->RemoveOdlLoadingIcon(itemImage);
    itemImage->SetSprite(tileOptions.spriteOverride);
    itemImage->SetEnabled(true);
}

std::string ItemTileScript::WriteCount(int count) const {
    // A boost's text comes from the reward's Amount; the count passed in plays no part in it.
    if (rewardEntry.ItemRewarded.Boost) return ItemInfo::FormatCount(rewardEntry);
    const std::string suffix = rewardEntry.GetItemID() == feudHealthId ? "%" : countSuffix;
    // The "x" stands only when there is neither a prefix nor a suffix. A count of 5 gives "x5",
    // feud health gives "5%", and a prefix of "+" gives "+5".
    const std::string prefix = countPrefix.empty() && suffix.empty() ? "x" : countPrefix;
    return prefix + ItemInfo::FormatAmount(count) + suffix;
}

void ItemTileScript::PlaceCount(ItemNumberOrientation orientation, const std::string& text) {
    const bool isInStack = orientation == ItemNumberOrientation::InStack;
    stackSpawner->GetObject().SetActive(isInStack);
    if (isInStack) stackSpawner->SetCountString(text, true);
    numAmountText->GetObject().SetActive(!isInStack && orientation != ItemNumberOrientation::None);
    numAmountText->SetText(text);

    const CountLayout layout = GetLayout(orientation);
    // Equal anchors pin the label to one point. OnRight gives 0.5 + 0.6 = 1.1, a tenth of the
    // width beyond the right edge.
    const Vec2 anchor = 0.5f + layout.count / 100.0f;
    numAmountText->GetRect().SetAnchors(anchor, anchor);
    // Both corners shift equally, so the size stays: Below gives (0, 0.15) to (1, 1.15). The
    // poster's edge moves along with the picture.
    for (RectTransform* rect : {&itemImage->GetRect(), posterEdge.Get()})
        rect->SetAnchors(layout.image / 100.0f, 1.0f + layout.image / 100.0f);

    // The count stays readable on a shrunken tile.
    const Ref<SceneObject> parent = GetObject().GetParent();
    const float scale = GetTransform().GetLocalScale().x * (parent ? parent->GetTransform().GetLocalScale().x : 1);
    // A scale of 0.6 enlarges the label 1.4 times, and a scale of 1 or more leaves it at 1. The
    // scale is read only here, so a later change of it shows after the next Populate.
    numAmountText->GetTransform().SetLocalScale({Vec2(std::max(2 - scale, 1.0f)), 1});
}

void ItemTileScript::OverrideImageColor(Color color, PictureEffect effect) {
    itemImage->SetTint(color);
    itemImage->SetEffect(effect);
}

void ItemTileScript::OverrideTextColor(Color color) {
    numAmountText->SetColor(color);
}

// Changes the text only: a label that PlaceCount has hidden stays hidden, and the next Populate
// writes over it.
void ItemTileScript::OverrideCountDisplay(std::string text) {
    numAmountText->SetText(std::move(text));
}

void ItemTileScript::OverrideCountPrefixAndSuffix(std::string_view prefix, std::string_view suffix) {
    // Since an empty text is skipped, a prefix or suffix once set can be replaced but not removed.
    if (!prefix.empty()) countPrefix = prefix;
    if (!suffix.empty()) countSuffix = suffix;
}

void ItemTileScript::ShowXtra(int amount) {
    xtraAmountText->GetObject().GetParent()->SetActive(true);
    xtraAmountText->SetText("+" + ItemInfo::FormatAmount(amount));
}

// With three crates and the states {true, false}, the first is white, the second gets
// lootCrateEmptyColor and the third is hidden. An empty list hides them all, which Populate uses
// as its reset.
void ItemTileScript::ShowLootCrates(const std::vector<bool>& isUsedStates) {
    for (size_t i = 0; i < lootCrates.size(); ++i) {
        const bool exists = i < isUsedStates.size();
        lootCrates[i]->GetObject().SetActive(exists);
        lootCrates[i]->SetColor(exists && !isUsedStates[i] ? lootCrateEmptyColor : Color::White());
    }
}

void ItemTileScript::OnClickItem() {
    // The caller's handler comes first and runs even when suppressInfo is set.
    if (tileOptions.onClick) return tileOptions.onClick(GetObject());
    if (rewardEntry.HasItem() && !tileOptions.suppressInfo) ItemInfo::Show(rewardEntry, GetObject(), noRedirect);
}
