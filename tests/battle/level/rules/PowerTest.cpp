/*
 * Checks how a row of the power table is read and how a PowerState turns it into a charge. Load
 * fills the table from a small JSON text, and the tests then question either the first row or a
 * state built on it. Destroyed blocks, direct additions and boost effects all bear on one charge,
 * whose steps the state announces through signals.
 */
#include "battle/level/rules/PowerState.h"
#include "battle/level/rules/tables/PowerData.h"
#include "tests/support/BoardFixture.h"
#include "tests/support/TextTables.h"

using testing::ElementsAre;

namespace {

class PowerTest : public BoardFixture {
protected:
    /// Every row gets an operation, without which it would not load.
    const PowerData* Load(std::string_view json) {
        // The replacement hits every opening brace, so rows must be flat and must have at least
        // one field of their own, or the text would end in a stray comma.
        PowerDataManager::Instance().LoadText(ReplaceAll(std::string(json), "{", R"({"PowerScript": "Scramble", )"));
        return PowerDataManager::Instance().GetData(0);
    }

    TextTables tables;
};

TEST_F(PowerTest, ARowRequiresAnObstacleAGemOrACondition) {
    const PowerData* potion = Load(R"json([{"PowerID": "A", "RequiredTarget": "Potion", "FailPowerID": "B"},
        {"PowerID": "B", "RequiredTarget": "SCRIPT: RegularPotionExists()", "FailPowerID": "C"},
        {"PowerID": "C", "RequiredTarget": "Red", "FailPowerID": "Unknown"}, {"PowerID": "D"}])json");
    EXPECT_EQ(potion->RequiredGemType, GemType::Obstacle);
    EXPECT_EQ(potion->RequiredObstacleType, ObstacleType::Potion);

    // FailPowerData is a resolved pointer, even to a row further down. An ID that no row has
    // leaves it null.
    const PowerData* condition = potion->FailPowerData;
    EXPECT_EQ(condition->RequiredGemType, GemType::None);
    EXPECT_EQ(condition->ShouldActivateFunc, "RegularPotionExists()");

    EXPECT_EQ(condition->FailPowerData->RequiredGemType, GemType::Red);
    EXPECT_EQ(condition->FailPowerData->FailPowerData, nullptr);
    EXPECT_EQ(PowerDataManager::Instance().GetData("D")->RequiredGemType, GemType::None);
}

TEST_F(PowerTest, ALevelsOwnTargetRateComesBeforeTheOneForContinues) {
    const PowerData* power = Load(R"([{"ObjectiveTarget": 30, "LossRate": 2, "ObjectiveTarget2": 90,
                                       "LevelOverride": "1, 7,,x", "ObjectiveTarget3": "80, 60"}])");
    // Levels are written from one and kept from zero. The empty entry is dropped, while x keeps a
    // place as -1.
    EXPECT_THAT(power->LevelOverrides, ElementsAre(0, 6, -1));
    EXPECT_EQ(power->GetObjectiveTargetRate(3, 1), 30);
    EXPECT_EQ(power->GetObjectiveTargetRate(3, 2), 90);
    // Level index 0 is the first override and takes the 80, index 6 the second and takes the 60.
    // Both come out one lower, whatever the number of continues.
    EXPECT_EQ(power->GetObjectiveTargetRate(0, 2), 79);
    EXPECT_EQ(power->GetObjectiveTargetRate(6, 0), 59);
}

TEST_F(PowerTest, GemsOfItsColorChargeItAndEachThresholdIsToldOnce) {
    Start({"RBr", "RBG", "YYG"});
    PowerState power(Load(R"([{"ChargeGemType": "Red", "Cost": 3, "PreChargeThreshold": 1}])"));
    std::string told;
    power.preCharged.Connect(this, [&] { told += "pre "; });
    power.charged.Connect(this, [&] { told += "full "; });
    power.chargeChanged.Connect(this, [&](bool isCharged) { told += isCharged ? "+ " : "- "; });

    for (const char* cell : {"A1", "B1", "C1", "A1", "A1", "A1"}) power.OnBlockDestroyed(*BlockAt(cell));
    EXPECT_EQ(power.GetPowerCharge(), 3);
    power.ClearPowerCharge();
    power.MaxOutPowerCharge();
    // The hits on A1 give "-", "pre -", "full +" and "+": the early signal comes above the
    // threshold of 1, and charge beyond the cost repeats neither signal. Clearing arms both again.
    EXPECT_EQ(told, "- pre - full + + - full pre + ");
}

TEST_F(PowerTest, ItIsNoLongerChargedOnceItsBoostEnds) {
    PowerState power(Load(R"([{"Cost": 10}])"), &effects);
    effects.AddBattleEffect(std::make_unique<DWBattleEffectPowerBoost>(10, -1, -3), -1, 0);
    power.AddPowerCharge(20);
    // The boost lowers the cost from 10 to 7, and the charge stops there. Without the boost 7 is
    // short of 10 again, so being charged must be worked out anew at each question.
    EXPECT_EQ(power.GetPowerCharge(), 7);
    EXPECT_TRUE(power.IsCharged());
    effects.Clear();
    EXPECT_FALSE(power.IsCharged());
}

TEST_F(PowerTest, WithoutARowItNeverCharges) {
    PowerState power(nullptr);
    power.MaxOutPowerCharge();
    EXPECT_FALSE(power.IsCharged());
    EXPECT_FALSE(power.IsInPreChargeState());
}

}  // namespace
