#include "battle/board/tables/LevelData.h"
#include "battle/board/tables/SpawnGemsData.h"
#include "battle/level/rules/tables/PowerupData.h"
#include "support/ItemTables.h"
#include "support/LogCapture.h"
#include "tests/battle/level/rules/LevelFixture.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

const Picture board = {"RGB", "BRG", "YYK"};

class BoostersTest : public LevelFixture {
protected:
    BoostersTest() { legend['D'] = {{"_objectprefab", "Block_RubberDuck"}}; }

    /// Payments wait in `payments` until the test answers them.
    void AskForPayment() {
        setup.payForBooster = [this](const Booster&, Completion paid) { payments.push_back(paid); };
    }

    std::vector<Completion> payments;
};

TEST_F(BoostersTest, ThoseWithATargetHitWhatTheyReach) {
    const std::tuple<const char*, int, Picture> cases[] = {
        {"DestroyTile", 1, {"RG.", "BRB", "YYK"}},
        {"DestroyRow", 3, {"...", "RGB", "YYK"}},
        {"DestroyColumn", 3, {"RG.", "BR.", "YY."}},
    };
    for (const auto& [script, reach, expected] : cases) {
        Begin(board);
        run->boosters.UsePowerup({.id = "id", .script = script});
        EXPECT_FALSE(game->CanAcceptUserInput());
        EXPECT_EQ(run->boosters.GetReach(At("C2")).GetCount(), reach) << script;
        run->boosters.ChooseTarget(At("C2"));
        game->RunToEnd();
        EXPECT_EQ(Draw(), expected) << script;
        EXPECT_EQ(run->boosters.powerupUseTally["id"], 1);
    }
}

TEST_F(BoostersTest, ThoseThatGiveAPowerGemReplaceAPlainOneOrNothing) {
    keys["spawner0_spawnList"] = {{"spawnBlockPrefab0", "Block_Green"}};
    legend['C'] = {{"_objectprefab", "Block_Crate"}};
    for (const auto& [script, signs] :
         {std::pair("AddLineClear", "|-"), {"AddAreaClear", "*"}, {"AddColorClear", "g"}}) {
        for (const int column : {1, 2}) keys[fmt::format("spawner{}_spawnList", column)] = keys["spawner0_spawnList"];
        Begin({"CCC", "CCC", "C*R"});
        UseBooster({.script = script});
        EXPECT_THAT(signs, testing::HasSubstr(Draw()[2].substr(2))) << script;
        const Picture full = Draw();
        UseBooster({.script = script});
        EXPECT_EQ(Draw(), full);
    }
}

TEST_F(BoostersTest, NothingChangesUntilThePaymentIsDone) {
    AskForPayment();
    AskFor("Black", 1);
    Begin(board);
    UseBooster({.script = "DestroyTile"}, "C3");
    run->boosters.ChooseTarget(At("A1"));
    run->boosters.ChooseTarget(noCell);
    EXPECT_FALSE(run->boosters.UsePowerup({.script = "DestroyTile"}));
    EXPECT_FALSE(game->CanAcceptUserInput());
    EXPECT_EQ(Draw(), board);

    ASSERT_EQ(payments.size(), 1u);
    payments[0].Done();
    game->RunToEnd();
    EXPECT_EQ(phases, "ChoosingTarget UsingPowerup Won ");
}

TEST_F(BoostersTest, APaymentThatFailsOrIsForgottenGivesTheTurnBack) {
    AskForPayment();
    AskFor("White", 1, 5);
    Begin(board);
    UseBooster({.script = "DestroyRow"}, "A1");
    payments[0].Fail();
    UseBooster({.script = "AddMoves", .params = {"3"}});
    payments.clear();
    Completion::DeliverDropped();
    game->RunToEnd();
    EXPECT_EQ(phases, "ChoosingTarget UsingPowerup Turn UsingPowerup Turn ");
    EXPECT_EQ(Draw(), board);
    EXPECT_EQ(run->GetMovesLeft(), 5);
    EXPECT_THAT(run->boosters.powerupUseTally, IsEmpty());
}

TEST_F(BoostersTest, APaymentThatComesAfterTheLevelDoesNothing) {
    AskForPayment();
    Begin(board);
    UseBooster({.script = "DestroyRow"}, "A1");
    Begin(board);
    UseBooster({.script = "DestroyRow"}, "A1");
    run->Stop();
    for (const Completion& paid : payments) paid.Done();
    game->RunToEnd();
    EXPECT_EQ(Draw(), board);
}

TEST_F(BoostersTest, ACellOutOfReachOrACancelCostsNothing) {
    AskForPayment();
    Begin({"RDB", "BRG", "YYK"});
    UseBooster({.script = "DestroyTile"}, "B1");
    EXPECT_EQ(run->GetPhase(), LevelPhase::ChoosingTarget);
    run->boosters.ChooseTarget(noCell);
    EXPECT_TRUE(game->CanAcceptUserInput());
    EXPECT_EQ(run->boosters.GetCurrent(), nullptr);
    EXPECT_THAT(payments, IsEmpty());
}

TEST_F(BoostersTest, ARowWithAnUnknownOperationOrABadNumberIsReportedAndLeftOut) {
    const TextTables tables;
    const LogCapture log;
    PowerupDataManager::Instance().LoadText(R"([{"PowerupID": "A", "PowerupScript": "Explode"},
        {"PowerupID": "B", "PowerupScript": "AddPowerBoost", "Param1": "1", "Param2": "2"},
        {"PowerupID": "C", "PowerupScript": "AddStarBoost", "Param1": "1.5", "PreGame": true},
        {"PowerupID": "D", "PowerupScript": "DestroyRow", "PreGame": true, "InGame": true}])");
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("Explode"), testing::HasSubstr("Parameter 3")));
    EXPECT_EQ(PowerupDataManager::Instance().GetDataCount(), 2);
    EXPECT_TRUE(PowerupDataManager::Instance().GetData("C")->PreGame);
    EXPECT_FALSE(PowerupDataManager::Instance().GetData("D")->PreGame) << "It needs a target.";
}

class ItemDropsTest : public LevelFixture {
protected:
    ItemDropsTest() {
        tables.Load<SpawnItemsDataManager>(R"([
            {"ID": "Never", "a0": 0, "e1": "Tape:1", "f1": 9, "e2": "Shard:1", "f2": 0, "e3": "HardCurrency:1", "f3": 0},
            {"ID": "Always", "a0": 100, "e1": "SoftCurrency:5", "f1": 0, "e2": "Shard:2", "f2": 1}])");
        tables.Load<SpawnGemsDataManager>(R"([{"ItemID": "Tape", "BlockPrefab": "Block_Item"},
            {"ItemID": "Shard", "BlockPrefab": "Block_Item"}, {"ItemID": "SoftCurrency", "BlockPrefab": "Block_Item"},
            {"ItemID": "HardCurrency", "BlockPrefab": "Block_Chest"}])");
        level.LevelSpawnItems = SpawnItemsDataManager::Instance().GetDatabase();
        setup.level = &level;
    }

    /// The spawn item indices of so many drops, with -1 for none.
    std::vector<int> Drop(int count, ItemDrops::Wish wish, const ItemDrops::Filter& isNeedless = {}) const {
        ItemDrops drops(level.LevelSpawnItems, GetTestContent(), 1, isNeedless);
        std::vector<int> indices;
        while (count-- > 0) {
            const auto drop = drops.CheckForItemDrop(wish);
            indices.push_back(drop ? drop->spawnItemIndex : -1);
        }
        return indices;
    }

    ItemTables tables;
    LevelData level;
};

TEST_F(ItemDropsTest, EachDropsOnceByItsGroupsChanceItsWeightAndTheWish) {
    EXPECT_THAT(Drop(3, {}), ElementsAre(4, 3, -1));
    EXPECT_THAT(Drop(2, {}, &RewardEntry::IsCharacterShard), ElementsAre(3, -1));
    EXPECT_THAT(Drop(4, {.forceDrop = true, .characterShard = true}), ElementsAre(1, 0, 2, 4));
    EXPECT_THAT(Drop(1, {.forceDrop = true, .chest = true}), ElementsAre(2));
    EXPECT_THAT(Drop(1, {.forceDrop = true, .item = true, .chest = true}), ElementsAre(0));
}

TEST_F(ItemDropsTest, ALossKeepsOnlyTheShardsAndOnlyWithTheNet) {
    keys["spawner2_spawningEnabled"] = true;
    keys["spawner2_spawnList"] = {{"spawnBlockPrefab0", "Block_Green"}};
    Begin({"R#.", "RB.", "YB."});
    UseBooster({.script = "DestroyColumn"}, "C1");
    EXPECT_THAT(run->GetCollectedSpawnsEarned(true), testing::UnorderedElementsAre(3, 4));
    EXPECT_THAT(run->GetCollectedSpawnsEarned(false), IsEmpty());

    UseBooster({.script = "AddShard", .params = {"1"}});
    EXPECT_THAT(run->GetCollectedSpawnsEarned(false), ElementsAre(4));
    EXPECT_EQ(Board().GetCharacterShardBlockCount(), 1);
    UseBooster({.script = "AddShard", .params = {"1"}});
    EXPECT_EQ(run->drops.GetRemainingItemDropCount(), 2) << "With a shard on the board, no more are placed";
}

}  // namespace
