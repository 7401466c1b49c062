#include "battle/level/controller/BoosterSupply.h"

#include <gmock/gmock.h>

#include "battle/level/controller/TempPlayer.h"
#include "core/gates/FeatureGateData.h"
#include "engine/storage/Preferences.h"
#include "inventory/tables/ConsumableData.h"
#include "loot/rules/RewardEntry.h"
#include "superstars/tables/PosterData.h"
#include "support/LogCapture.h"
#include "support/ProfileTest.h"

namespace {

using testing::ElementsAre;
using testing::Field;

constexpr char mallet[] = "POWERUP_TILEDESTROY";
constexpr char moreMoves[] = "POWERUP_PREGAME_+3MOVES";

class BoosterSupplyTest : public ProfileTest {
protected:
    static std::optional<Outcome> Pay(std::string_view id) {
        std::optional<Outcome> outcome;
        BoosterSupply::Pay(BoosterSupply::FindBooster(id).value(), Completion([&](Outcome how) { outcome = how; }));
        return outcome;
    }
};

TEST_F(BoosterSupplyTest, ConsumablesBringTheValuesOfTheirScripts) {
    inventory.SelectedPreMatchConsumabelIDs = {"Unknown", "Consumable_PreMatch_PowerBoost"};
    EXPECT_THAT(BoosterSupply::TakePreGameBoosters(),
                ElementsAre(Field(&Booster::params, ElementsAre("12", "-3", "-4"))));
    EXPECT_FALSE(BoosterSupply::FindBooster(mallet));
}

TEST_F(BoosterSupplyTest, WhatNeedsATargetCannotBeBoughtForTheStartOfALevel) {
    const LogCapture log;
    ConsumableDataManager::Instance().LoadText(R"([{"ID": "Mallet", "CurrencyID": "Consumable_PreMatch_Moves3",
        "AbilityID": "ConsumableAbility_InMatch_TileDestroy"}])");
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("without a target")));
    EXPECT_FALSE(BoosterSupply::FindBooster("Mallet"));
}

TEST_F(BoosterSupplyTest, WithoutTheGatePowerupsAreSpentOnTheDeviceAndStaySpent) {
    FeatureGateDataManager::Instance().Unload();
    TempPlayer& store = TempPlayer::Instance();
    store.SetPowerupCount(mallet, 1);
    store.SetPowerupCount(moreMoves, 1);
    store.selectedPreGamePowerupIDs = {mallet, moreMoves, moreMoves};
    EXPECT_THAT(BoosterSupply::TakePreGameBoosters(), ElementsAre(Field(&Booster::script, "AddMoves")));
    EXPECT_EQ(Pay(mallet), Outcome::Done);
    EXPECT_EQ(Pay(mallet), Outcome::Failed);

    const TempPlayer nextLaunch;
    EXPECT_EQ(nextLaunch.GetPowerupCount(mallet), 0);
    EXPECT_EQ(nextLaunch.GetPowerupCount("POWERUP_SHUFFLE"), 3);
    EXPECT_EQ(nextLaunch.GetInGamePowerupIDs().front(), mallet);
    EXPECT_TRUE(nextLaunch.IsPreGamePowerupSelected(moreMoves));
}

TEST_F(BoosterSupplyTest, TheStoreForgetsUnknownPowerupsAndResetsOnlyItself) {
    TempPlayer store;
    for (const std::string& id : store.GetPowerupIDs()) store.RemovePowerup(id);
    store.AddPowerup("Retired", 5);
    store.SelectPreGamePowerup("Retired", true);
    store.Save();
    store.Load();
    EXPECT_THAT(store.GetPowerupIDs(), testing::IsEmpty());
    EXPECT_THAT(store.selectedPreGamePowerupIDs, testing::IsEmpty());

    Preferences::SetInt("Volume", 7);
    store.Reset();
    EXPECT_EQ(store.GetPowerupCount(mallet), 3);
    EXPECT_EQ(Preferences::GetInt("Volume"), 7);
}

TEST_F(BoosterSupplyTest, ShardsOfASuperstarOrAPosterThatThePlayerHasAreNeedless) {
    ReceiveRoster({"CH_comet"});
    inventory.AddPosterLocal(*PosterDataManager::Instance().GetData("Poster_oma"), 1);
    for (const auto& [id, isNeedless] :
         {std::pair("Shard_comet", true), {"Shard_oma", true}, {"Shard_diva", false}, {"SoftCurrency", false}}) {
        EXPECT_EQ(BoosterSupply::IsNeedlessDrop(RewardEntry(id, 1)), isNeedless) << id;
    }
}

}  // namespace
