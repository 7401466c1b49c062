/*
 * Checks that the demo's levels can supply what upgrades ask for. The constructor walks the awards
 * of every level once and gathers the item IDs in a set, opening grab bags on the way. The test
 * then walks the tables for gear, moves, skins and weapons and looks up the needed IDs in that
 * set. Only presence counts, not amounts or odds.
 */
#include <gtest/gtest.h>

#include <set>

#include "battle/board/tables/LevelData.h"
#include "loot/tables/GachaWeightTable.h"
#include "loot/tables/GrabBagData.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/upgrades/AbilityUpgradeCostData.h"
#include "superstars/tables/upgrades/VornGearData.h"
#include "superstars/tables/upgrades/WeaponData.h"
#include "support/DemoTables.h"

namespace {

/// Collects every item that winning the demo's levels can bring, directly or in a bag.
class UpgradeSuppliesTest : DemoTables, public testing::Test {
protected:
    // DemoTables is the first base, so its constructor has run before this body reads the tables.
    UpgradeSuppliesTest() {
        for (const LevelData* level : LevelDataManager::Instance().GetDatabase()) {
            for (const LevelData::Award& award : level->Awards) {
                for (const RewardEntry& reward : award.table->WeightEntries) Add(reward);
            }
        }
    }

    void Add(const RewardEntry& reward) {
        prizes.emplace(reward.GetItemID());
        // The token itself stays in the set too. What a bag holds goes straight into the set and
        // not through Add, so a bag inside a bag is not opened.
        if (!reward.IsCurrencyType(CurrencyCategoryEnum::BagToken)) return;
        const GrabBagData* bag = GrabBagDataManager::Instance().GetGrabBagDataByCurrency(reward.GetItemID());
        for (const std::string& poolId : bag->BagPoolIDs) {
            for (const auto& item : GrabBagPoolDataManager::Instance().GetPoolDataListByWeightID(poolId))
                prizes.emplace(item.data->GetItemID());
        }
    }

    void ExpectPrize(const std::string& itemId) const { EXPECT_TRUE(prizes.contains(itemId)) << itemId; }

    std::set<std::string> prizes;
};

TEST_F(UpgradeSuppliesTest, LevelsBringAllThatGearMovesSkinsAndWeaponsNeed) {
    for (const VornGroupGearData* track : VornGearDataDataManager::Instance().GetDatabase()) {
        for (const VornGearData& tier : track->Tiers) {
            for (const std::optional<GearSlot>& slot : tier.Slots) {
                if (slot) ExpectPrize(slot->GearCurrency.CurrencyID);
            }
        }
    }
    for (const AbilityUpgradeCostData* cost : AbilityUpgradeCostDataManager::Instance().GetDatabase()) {
        for (const ItemDataStrings& token : cost->RequireTokens) ExpectPrize(token.CurrencyID);
    }
    for (const SkinData* skin : SkinDataManager::Instance().GetDatabase()) ExpectPrize(skin->Currency->ID);
    for (const WeaponData* weapon : WeaponDataManager::Instance().GetDatabase()) {
        // Weapons of other rarities are not asked for.
        if (weapon->Rarity == 1) ExpectPrize(weapon->ID);
    }
}

}  // namespace
