#pragma once

#include "engine/base/Callback.h"
#include "engine/base/Color.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Sprite.h"
#include "loot/rules/RewardEntry.h"

class Image;
class Label;
class StackBubbleSpawner;
class Stars;

/// Where a tile shows its count.
enum class ItemNumberOrientation { None, Below, Above, OnRight, OnLeft, InStack, Overlapping, XP };

/// What a caller wants of an item's tile beyond the usual.
struct ItemTileOptions {
    /// It replaces the reward's amount, and is shown from 1 on instead of from 2. It is -1 for none.
    int itemCountOverride = -1;
    SpritePtr spriteOverride = {};
    /// It hears of a tap with the tile's object. Without one, a tap describes the item.
    Callback<Ref<SceneObject>> onClick = {};
    /// A tap does not describe the item.
    bool suppressInfo = false;
};

/// The icon of any item with its count, 100 x 100 and without a ground, for every list of rewards and items.
/// Templates place it with `{"use": "screens/all_item_tile"}`, in any box.
class ItemTileScript : public Component {
public:
    // These hold for every later `Populate`.
    bool suppressStars = false;
    /// The item's popup gets no plates that lead elsewhere.
    bool noRedirect = false;

    static Ref<ItemTileScript> CreateItemTile(Ref<SceneObject> parent);

    void Describe(Fields& f) override;
    void OnCreate() override;

    /// It undoes the operations below, except for the prefix and the suffix.
    void Populate(const RewardEntry& entry, ItemNumberOrientation orientation, ItemTileOptions options = {});
    void Populate(const InventoryItem& item, ItemNumberOrientation orientation, int count,
                  Callback<Ref<SceneObject>> onClick = {});
    const RewardEntry& GetReward() const { return rewardEntry; }

    void OverrideImageColor(Color color, PictureEffect effect = PictureEffect::None);
    void OverrideTextColor(Color color);
    void OverrideCountDisplay(std::string text);
    /// They replace the "x" from the next `Populate` on. An empty text changes nothing.
    void OverrideCountPrefixAndSuffix(std::string_view prefix, std::string_view suffix);
    /// Shows "+amount" on a badge.
    void ShowXtra(int amount);
    /// Shows one crate for each state, as far as the tile has crates. One that is not used yet is dark.
    void ShowLootCrates(const std::vector<bool>& isUsedStates);

    void OnClickItem();

private:
    void ShowIcon();
    std::string WriteCount(int count) const;
    void PlaceCount(ItemNumberOrientation orientation, const std::string& text);

    Ref<Image> itemImage;
    /// A portrait has no ink line of its own.
    Ref<RectTransform> posterEdge;
    Ref<Label> numAmountText;
    Ref<StackBubbleSpawner> stackSpawner;
    Ref<Stars> rarityStars;
    std::vector<Ref<Image>> lootCrates;
    Color lootCrateEmptyColor;
    Ref<Label> xtraAmountText;

    RewardEntry rewardEntry;
    ItemTileOptions tileOptions;
    std::string countPrefix;
    std::string countSuffix;
    Color countColor;
};
