/*
 * Loads the demo tables and fills one tile list with one of three views: items, cast or loot. Each
 * view begins with Reset, then adds sections of table rows, each paired with the tile method that
 * displays a row. A tile keeps what a later tap needs: the item tile its item, the loot tile a
 * function that rolls it. The click handlers read that from the tile and write the answer to the
 * note and the tray.
 */
#include "core/tables/ContentFolder.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/ItemIcons.h"
#include "icons/SharedSpritesHolder.h"
#include "inventory/tables/BoostData.h"
#include "loot/rules/LootRolls.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GrabBagData.h"
#include "profile/ItemManager.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/upgrades/WeaponData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

// Makes an inventory item of each row that `match` accepts. The rows come from the manager's
// single instance, so the tables must be loaded before the call.
template <class Manager, class Match>
std::vector<InventoryItem> ListItems(Match match) {
    std::vector<InventoryItem> items;
    for (const auto* row : Manager::Instance().FindAll(match)) items.emplace_back(row);
    return items;
}

// Takes the common base of the rows, so that one filter serves the managers of posters, outfits,
// props and boosts alike.
constexpr auto any = [](const LoadableData&) { return true; };

/// An item's picture over its name.
class GalleryItemTile : public Component {
public:
    // Public because OnClickItem reads the ID and the description from it. It holds the item shown
    // last.
    InventoryItem item;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, icon, caption);
    }

    void Show(const InventoryItem& shown) {
        item = shown;
        ItemIcons::LoadItemTextureToImage(icon, item);
        caption->SetText(item.GetItemName());
    }

private:
    Ref<Image> icon;
    Ref<Label> caption;
};
SCREEN("gallery_item", GalleryItemTile);

/// A wrestler as his poster introduces him.
class GalleryCastRow : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, face, classIcon, rarity, heading, bio);
    }

    void Show(const PosterData* poster) {
        // The facts come from three linked rows: colour and bio from the poster, rarity from the
        // wrestler, and portrait, name and title from the wrestler's group. Both links are
        // followed directly, so each poster listed must have them.
        const WrestlerData& form = *poster->WrestlerToRecruit;
        face->SetSprite(Sprite::Load(form.SSGroup->PortraitTexture));
        SharedSpritesHolder::SetClassGemSpriteODL(classIcon,
                                                  SharedSpritesHolder::GetGemTypeIndex(poster->AbilityColor));
        rarity->SetStars(form.Rarity);
        heading->SetText(fmt::format("{}: {}", form.SSGroup->Name, form.SSGroup->Title));
        bio->SetText(poster->Bio);
    }

private:
    Ref<Image> face;
    Ref<Image> classIcon;
    Ref<Stars> rarity;
    Ref<Label> heading;
    Ref<Label> bio;
};
SCREEN("gallery_cast_row", GalleryCastRow);

/// A loot machine or a bag. A tap rolls it.
class GalleryLootTile : public Component {
public:
    // Empty until ShowEvent or ShowBag has run. Calling an empty std::function throws, so a tile
    // must be shown before it is tapped.
    std::function<std::vector<RewardEntry>()> roll;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, art, caption);
    }

    void ShowEvent(const GachaEventStatus& status) {
        Show(status.Event->GachaArt, status.Event->Name);
        // Captures the event itself and not `status`, which is only a reference for the length of
        // this call. The event row must live as long as the tile can be tapped.
        roll = [event = status.Event] { return LootRolls::RollGacha(*event, 5, 1); };
    }
    void ShowBag(const GrabBagData* bag) {
        Show(bag->BagTextureStore, bag->DisplayName);
        // The pointer is copied into the function and the bag is read at each tap, so the bag's
        // row must outlive the tile.
        roll = [bag] { return LootRolls::RollBag(*bag); };
    }

private:
    // `nameKey` is a key for the localization and not the text itself. `picture` goes to the
    // sprite loader as it is.
    void Show(const std::string& picture, const std::string& nameKey) {
        art->SetSprite(Sprite::Load(picture));
        caption->SetText(QelLocalization::Get(nameKey));
    }

    Ref<Image> art;
    Ref<Label> caption;
};
SCREEN("gallery_loot", GalleryLootTile);

/// The demo game's items, cast and loot, read from its real tables. The tray below describes the tapped item, or shows
/// what the tapped box has rolled.
class ItemsPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, list, note, tray);
        ACTIONS(f, ShowItems, ShowCast, ShowLoot, OnClickItem, OnClickLoot);
    }

    // Loading happens at creation because ShowItems already reads the managers on the first frame.
    void OnCreate() override { Tables::LoadAll(ContentFolder::Demo()); }
    void OnFirstFrame() override { ShowItems(); }

private:
    void ShowItems() {
        Reset("Tap an item to read about it.");
        using enum CurrencyCategoryEnum;
        // All these categories share one section. A category that is in none of these lists does
        // not show up in the view.
        AddCurrencies("Money and tokens", {NormalCurrency, GachaToken, HealthPack, PVP, InventorySlot, PlayerRankXP,
                                           BagToken, FightCardToken, Faction, CashContractToken, SkinShardToken});
        AddCurrencies("Training", {CharacterXPCurrency, AbilityToken});
        AddCurrencies("Gear", {Gear});
        AddCurrencies("Shards", {CharacterShard});
        AddCurrencies("Consumables", {Consumable});
        AddItems("Posters", ListItems<PosterDataManager>(any));
        AddItems("Outfits", ListItems<SkinDataManager>(any));
        AddItems("Props", ListItems<WeaponDataManager>(any));
        AddItems("Boosts", ListItems<BoostDataManager>(any));
    }

    void ShowCast() {
        Reset("Each is shown at the rarity at which he or she joins.");
        // One row for each poster, so a wrestler whom no poster recruits is not listed.
        list->Add<GalleryCastRow>(PosterDataManager::Instance().GetDatabase(), &GalleryCastRow::Show, {.columns = 1});
    }

    void ShowLoot() {
        Reset("Tap a box or a bag to roll it.");
        // Both kinds of loot use the same tile class. The method passed along decides whether a
        // row is read as an event or as a bag, and so which roll the tile keeps.
        list->Add<GalleryLootTile>(GachaEventDataManager::Instance().GetAvailableLootEvents(true, false),
                                   &GalleryLootTile::ShowEvent, {.title = "Boxes", .columns = 2});
        list->Add<GalleryLootTile>(GrabBagDataManager::Instance().GetDatabase(), &GalleryLootTile::ShowBag,
                                   {.title = "Bags", .columns = 3});
    }

    void OnClickItem(Ref<GalleryItemTile> tile) {
        Say(fmt::format("{}\n{}", tile->item.GetItemID(), tile->item.GetItemDescription()));
    }

    void OnClickLoot(Ref<GalleryLootTile> tile) {
        // Empties the tray before the new rewards go in; without it the rewards of several taps
        // would pile up.
        Say("");
        // The roll is made afresh at each tap and is not stored, so the tray is the only place
        // that shows its result.
        for (const RewardEntry& reward : tile->roll()) {
            // A prop has no tile of its own among the rewards.
            if (!ItemManager::Instance()->PopulateItemPanel(tray, reward))
                Instantiate<RewardTile>("screens/reward_currency_tile", tray)->Populate(reward, {});
        }
    }

    void AddCurrencies(std::string title, std::vector<CurrencyCategoryEnum> categories) {
        // The filter captures `categories` by reference, which works because ListItems has
        // finished with it before this call returns. For {Gear} it keeps just the rows whose
        // category is Gear.
        AddItems(std::move(title), ListItems<CurrencyDataManager>([&](const CurrencyData& currency) {
                     return std::ranges::count(categories, currency.CurrencyCategory) > 0;
                 }));
    }

    // Takes title and items by value and moves them on, so callers can hand over temporaries
    // without a copy.
    void AddItems(std::string title, std::vector<InventoryItem> items) {
        list->Add<GalleryItemTile>(std::move(items), &GalleryItemTile::Show, {.title = std::move(title)});
    }

    // Each view calls this before it adds anything. Without it the new sections would follow the
    // old ones, and the list would open wherever the last view was scrolled to.
    void Reset(std::string hint) {
        list->ScrollTo(0);
        list->Clear();
        Say(std::move(hint));
    }

    // Text and tray change together, so rewards from an earlier tap don't stay under a new hint or
    // description. Whatever belongs in the tray must therefore be added after this call.
    void Say(std::string text) {
        tray->DestroyChildren();
        note->SetText(std::move(text));
    }

    Ref<TileList> list;
    Ref<Label> note;
    Ref<SceneObject> tray;
};
COMPONENT(ItemsPage);

}  // namespace
