/*
 * Turns an id or a table row into an InventoryItem and reads its texts and icon back from that
 * row. FindIn asks the tables in a fixed order, a row constructor sets the type and the one
 * matching pointer, and Present and GetItemID later look for the pointer that is set. The item
 * does not own its row, so the row must outlive it. A new kind of item needs its place in each of
 * these steps and in AddItemTables.
 */
#include "profile/rules/InventoryItem.h"

#include "battle/rules/tables/AbilityData.h"
#include "core/text/QelLocalization.h"
#include "inventory/tables/BoostData.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "superstars/tables/upgrades/WeaponData.h"

namespace {

// This keeps a null row and the `Empty` type together, which FindIn relies on to tell a miss from
// a hit.
InventoryItemType TypeUnlessNull(const LoadableData* row, InventoryItemType type) {
    return row ? type : InventoryItemType::Empty;
}

/// The item of the first of these tables that has the id.
template <class... Managers>
InventoryItem FindIn(std::string_view id) {
    InventoryItem item;
    // The fold runs from left to right and stops at the first item that is not empty, so the order
    // of the template arguments decides between tables that share an id. After a miss in every
    // table, the last `Empty` item remains.
    static_cast<void>(((item = InventoryItem(Managers::Instance().GetData(id, AllowNull))).IsEmpty() && ...));
    return item;
}

/// How an item presents itself. The texts may still be keys.
struct Presentation {
    std::string name;
    std::string description;
    std::string iconPath;
};

Presentation Present(const InventoryItem& item) {
    // A poster is described by the title of its superstar's group, or by the plain word when it
    // recruits nobody.
    if (const PosterData* poster = item.Poster)
        return {poster->Name, poster->WrestlerToRecruit ? poster->WrestlerToRecruit->SSGroup->Title : "Poster",
                poster->PosterTexture};
    if (const CurrencyData* currency = item.Currency)
        return {currency->CurrencyNameUnlocalized, currency->Description, currency->IconTexture};
    // A skin without a visual, like a consumable without an ability below, falls through to the
    // empty presentation although the item itself is not `Empty`.
    if (const SkinVisualData* visual = item.Skin ? item.Skin->SkinVisual : nullptr)
        return {visual->SkinName.GetKey(), "", visual->SkinIcon};
    if (const WeaponData* weapon = item.Weapon) return {weapon->Name, weapon->Description, weapon->IconPath};
    if (const ConsumableAbilityData* ability = item.Consumable ? item.Consumable->ConsumableAbility : nullptr)
        return {ability->Description, ability->Description, ability->MoveCardIconTexture};
    if (const BoostData* boost = item.Boost) return {boost->Name, boost->Description, boost->LogoTexture};
    return {};
}

}  // namespace

// Consumables are not searched, so an id found only in their table gives an `Empty` item here;
// FromRewardId finds it.
InventoryItem::InventoryItem(std::string_view id)
    : InventoryItem(
          FindIn<PosterDataManager, CurrencyDataManager, SkinDataManager, WeaponDataManager, BoostDataManager>(id)) {}

InventoryItem::InventoryItem(const PosterData* poster)
    : ItemType(TypeUnlessNull(poster, InventoryItemType::Poster)),
      Poster(poster),
      Rarity(poster ? poster->Rarity : 0) {}

// The -1 keeps currencies apart from an `Empty` item, whose rarity is 0 as in a default one.
InventoryItem::InventoryItem(const CurrencyData* currency)
    : ItemType(TypeUnlessNull(currency, InventoryItemType::Currency)), Currency(currency), Rarity(currency ? -1 : 0) {}

InventoryItem::InventoryItem(const SkinData* skin)
    : ItemType(TypeUnlessNull(skin, InventoryItemType::Skin)), Skin(skin) {}

InventoryItem::InventoryItem(const WeaponData* weapon)
    : ItemType(TypeUnlessNull(weapon, InventoryItemType::Weapon)), Weapon(weapon) {}

InventoryItem::InventoryItem(const ConsumableData* consumable)
    : ItemType(TypeUnlessNull(consumable, InventoryItemType::Consumable)), Consumable(consumable) {}

InventoryItem::InventoryItem(const BoostData* boost)
    : ItemType(TypeUnlessNull(boost, InventoryItemType::Boost)), Boost(boost) {}

InventoryItem InventoryItem::FromRewardId(std::string_view id) {
    return FindIn<PosterDataManager, CurrencyDataManager, SkinDataManager, WeaponDataManager, ConsumableDataManager,
                  BoostDataManager>(id);
}

std::string InventoryItem::GetItemID() const {
    // The list's type is spelled out because the pointers are of different classes and share only
    // their base. At most one is set by the constructors, so the order does not affect the result.
    for (const LoadableData* row :
         std::initializer_list<const LoadableData*>{Poster, Currency, Skin, Weapon, Consumable, Boost}) {
        if (row) return row->ID;
    }
    return {};
}

std::string InventoryItem::GetItemName() const {
    return QelLocalization::Get(Present(*this).name);
}

std::string InventoryItem::GetItemName(int amount) const {
    // The amount matters to currencies alone; any other item has the same name for 1 as for 5.
    return Currency ? Currency->CurrencyName(amount) : GetItemName();
}

std::string InventoryItem::GetItemDescription() const {
    return QelLocalization::Get(Present(*this).description);
}

std::string InventoryItem::GetIconPath() const {
    return Present(*this).iconPath;
}

bool InventoryItem::IsCurrencyCategory(CurrencyCategoryEnum category) const {
    return Currency && Currency->CurrencyCategory == category;
}

// Names the same six tables that FromRewardId searches, so consumables are included even though
// the constructor from an id skips them. A table added to either search belongs here too.
void AddItemTables(DataManagerCore& table) {
    table.AddDependency(PosterDataManager::Instance());
    table.AddDependency(CurrencyDataManager::Instance());
    table.AddDependency(SkinDataManager::Instance());
    table.AddDependency(WeaponDataManager::Instance());
    table.AddDependency(ConsumableDataManager::Instance());
    table.AddDependency(BoostDataManager::Instance());
}
