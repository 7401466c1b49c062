#include "devtools/Belongings.h"

#include "net/transport/PrivateServer.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"

namespace {

using NamedAmounts = std::map<std::string, int>;
using StoredBelongings = ListBelongingsRequest::Reply;

void AddWeapon(NamedAmounts& amounts, const WeaponItem& weapon) {
    amounts["XP of the weapon " + weapon.UniqueID] = weapon.Xp;
}

void AddWrestler(NamedAmounts& amounts, const WrestlerItem& wrestler) {
    const std::string& id = wrestler.Form->ID;
    amounts[id] = 1;
    amounts["XP of " + id] = wrestler.Xp;
    amounts["talent of " + id] = wrestler.Talent();
}

/// Of the currencies, only those that the server has listed.
NamedAmounts ListShown(const StoredBelongings& stored) {
    const GRResourceData& inventory = GRResourceData::Current();
    NamedAmounts amounts{{"rank XP", GRPlayerData::Current().RankXP}};
    for (const auto& [id, amount] : stored.amounts) amounts[id] = inventory.GetCurrencyAmount(id);
    for (const auto& [poster, count] : inventory.Posters) amounts[poster->ID] = count;
    for (const auto& [id, weapon] : inventory.Weapons) AddWeapon(amounts, *weapon);
    for (const WrestlerPtr& wrestler : inventory.GetWrestlers()) AddWrestler(amounts, *wrestler);
    return amounts;
}

template <class Table>
bool IsInTables(const JsonObject& record) {
    return Table::Instance().GetData(QZUtils::LoadString(record, "ID", ""), AllowNull) != nullptr;
}

/// Reads the records with the game's own tables, so that a damaged table changes both lists alike.
NamedAmounts ListStored(const StoredBelongings& stored) {
    const GRResourceData& inventory = GRResourceData::Current();
    NamedAmounts amounts = stored.amounts;
    amounts["rank XP"] = stored.rankXP;
    for (const auto& [id, count] : stored.posters) {
        if (PosterDataManager::Instance().GetData(id, AllowNull)) amounts[id] = count;
    }
    for (const JsonObject& weapon : stored.weapons) {
        if (IsInTables<WeaponDataManager>(weapon)) AddWeapon(amounts, WeaponItem(weapon, &inventory));
    }
    for (const JsonObject& wrestler : stored.wrestlers) {
        if (IsInTables<WrestlerDataManager>(wrestler)) AddWrestler(amounts, WrestlerItem(wrestler, &inventory));
    }
    return amounts;
}

}  // namespace

std::string Belongings::FindWrongAmount() {
    const StoredBelongings belongings = PrivateServer::Get().ListBelongings();
    NamedAmounts shown = ListShown(belongings);
    NamedAmounts stored = ListStored(belongings);
    for (const auto& [name, amount] : shown) stored.try_emplace(name, 0);
    for (const auto& [name, amount] : stored) {
        if (shown[name] != amount)
            return fmt::format("the player sees {} of {}, but the server has {}", shown[name], name, amount);
    }
    return "";
}
