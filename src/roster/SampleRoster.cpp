/*
 * A sample inventory is built from a fixed table. Each member becomes a real WrestlerItem, is
 * written out as a server record and is read back by the inventory, and the weapons take the same
 * way. Ensure is the guarded entry, which GetWrestler calls by itself.
 */
#include "roster/SampleRoster.h"

#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

struct Member {
    std::string_view groupId;
    int rarity;
    int level;
    /// The fraction of his health that is left.
    float health = 1;
};

// The numbers are rarity, level and health. Where health is left out, it is 1, so SS_chef with 0
// has no hit points and SS_diva has 40 percent of hers.
constexpr Member members[] = {{"SS_mothwing", 5, 20},   {"SS_oma", 4, 19},    {"SS_lobster", 4, 17},
                              {"SS_phantom", 4, 15},    {"SS_boogie", 3, 14}, {"SS_chef", 3, 12, 0},
                              {"SS_diva", 2, 11, 0.4f}, {"SS_comet", 1, 9}};

GRResourceData::Amounts AddShards(GRResourceData::Amounts amounts) {
    const WrestlerDataManager& forms = WrestlerDataManager::Instance();
    // Exactly the cost of the promotion from rarity 4, the form that the table gives SS_oma.
    amounts["Shard_oma"] = forms.GetForm("SS_oma", 4)->PromotionShardCost;
    amounts["Shard_yeti"] = forms.GetLowestForm("SS_yeti")->UnlockShardCost;
    // Deliberately short of the cost: of 30 shards the player gets 20. Multiplying before dividing
    // keeps the integer division from losing more than the last fraction.
    amounts["Shard_gardener"] = forms.GetLowestForm("SS_gardener")->UnlockShardCost * 2 / 3;
    return amounts;
}

JsonObject MakeRecord(const Member& member) {
    WrestlerItem wrestler(*WrestlerDataManager::Instance().GetForm(member.groupId, member.rarity));
    wrestler.AssignUniqueId();
    wrestler.SetLevel(member.level);
    wrestler.moves.Populate(*wrestler.Form, member.level);
    wrestler.GearSlotState = 0b101;
    // The cast drops the fraction: 0.4 of 1001 hit points becomes 400.
    wrestler.SetCurrentHP(static_cast<int>(wrestler.HP_BASE() * member.health));
    return wrestler.ToServerRecord();
}

}  // namespace

void SampleRoster::Ensure() {
    if (PlayerInfoScript::Instance()) return;
    GRResourceData& inventory = MakeSamplePlayer();
    // The shards are added to a copy of the present amounts, so the other currencies survive the
    // replacement.
    inventory.ReplaceCurrencyInventory(AddShards(inventory.CurrencyInventory));
    JsonArray records;
    for (const Member& member : members) records.push_back(MakeRecord(member));
    inventory.DeserializeWrestlers(records);
}

WrestlerPtr SampleRoster::GetWrestler(std::string_view groupId) {
    Ensure();
    const WrestlerPtr owned = GRResourceData::Current().GetWrestlerBySSGroupID(groupId);
    // The substitute has the group's lowest form and is not put into the inventory, so each call
    // for a missing wrestler makes another one.
    return owned ? owned : std::make_shared<WrestlerItem>(*WrestlerDataManager::Instance().GetLowestForm(groupId));
}

WeaponPtr SampleRoster::AddWeapons() {
    GRResourceData& inventory = MakeSamplePlayer();
    JsonArray records;
    for (const WeaponData* row : WeaponDataManager::Instance().GetDatabase()) {
        WeaponItem weapon(row->ID, 150 * row->Rarity, 0);
        // There is one weapon for each row, so the row's ID can serve as a unique and predictable
        // one.
        weapon.UniqueID = row->ID;
        records.push_back(weapon.ToDict(true));
    }
    inventory.DeserializeWeapons(records);
    inventory.WeaponInventorySpace = 50;
    const WeaponPtr guitar = inventory.FindWeapon("Weapon_Guitar_5");
    inventory.GetWrestlerBySSGroupID("SS_comet")->WeaponSet = {guitar};
    return guitar;
}
