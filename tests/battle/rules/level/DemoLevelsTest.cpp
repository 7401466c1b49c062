/*
 * Plays the demo content itself, so that a change to a table, a board or the rules shows up as a
 * level that cannot be won or a turn that never comes back. Boards are loaded from the files that
 * the level rows name and put into a LevelRun, which Begin brings to a standstill before the first
 * move. One robot looks ahead and plays to win, while another acts at random with powers and
 * boosters. Seeds come from level indices or loop counters, so a failure can be repeated.
 */
#include <gmock/gmock.h>

#include <set>

#include "battle/board/rules/flow/LookAhead.h"
#include "battle/board/tables/LevelData.h"
#include "battle/rules/BuyMoveBonusEntry.h"
#include "battle/rules/level/LevelRun.h"
#include "battle/rules/tables/PowerData.h"
#include "battle/rules/tables/PowerupData.h"
#include "inventory/tables/ConsumableData.h"
#include "support/DemoTables.h"

namespace {

class DemoLevelsTest : public testing::Test {
protected:
    DemoLevelsTest() { content.ReadTables(); }

    std::shared_ptr<const LevelBoardDef> LoadBoard(const LevelData& level) const {
        return LevelBoardDef::LoadFromFile(ContentFolder::Demo().GetRoot() / level.LevelFile, content);
    }

    // Runs the board to rest twice: once after the start and once after the boosts have been
    // placed, so that the caller starts from a settled board.
    static void Begin(LevelRun& run, PreGameBoosts boosts = {}) {
        run.game.StartGame();
        run.game.RunToEnd();
        run.Begin(std::move(boosts));
        run.game.RunToEnd();
    }

    // Declared first, so that it is built before the members that look into the tables and
    // outlives them.
    const DemoTables tables;
    const std::vector<const LevelData*>& levels = LevelDataManager::Instance().GetDatabase();
    BoardContent content;
};

TEST_F(DemoLevelsTest, EveryBoardIsALevelThatTheFirstWrestlerCanChargeOn) {
    std::set<std::string> files;
    for (const LevelData* level : levels) {
        files.insert(level->LevelFile);
        EXPECT_THAT(LoadBoard(*level)->GetUsedColorGemTypes(), testing::Contains(GemType::Yellow)) << level->ID;
        // A first threshold above 0 means that a score of 0 earns no star. Equal thresholds would
        // pass as sorted.
        EXPECT_TRUE(level->StarScores[0] > 0 && std::ranges::is_sorted(level->StarScores)) << level->ID;
    }
    const std::filesystem::directory_iterator folder(ContentFolder::Demo().GetRoot() / "levels");
    // The set counts a file once however many levels use it, so a board in the folder that no
    // level names makes the numbers differ.
    EXPECT_EQ(std::ssize(files), std::distance(begin(folder), end(folder)));
}

TEST_F(DemoLevelsTest, EveryBoosterIsUnlockedByALevel) {
    for (const ConsumableData* consumable : ConsumableDataManager::Instance().GetDatabase()) {
        if (!consumable->IsLevelBooster()) continue;
        EXPECT_LT(LevelDataManager::Instance().GetLevelToUnlock(consumable->ID), std::ssize(levels)) << consumable->ID;
    }
}

TEST_F(DemoLevelsTest, TheRobotWinsTheFirstTenLevelsAndNearlyAllOthersWithAStar) {
    std::vector<int> lost;
    for (const LevelData* level : levels) {
        LevelRun run({.board = LoadBoard(*level), .seed = static_cast<uint64_t>(level->LevelIndex), .level = level});
        for (Begin(run); run.GetPhase() == LevelPhase::Turn; run.game.RunToEnd()) {
            run.game.PlayMove(LookAhead::FindBestMove(run.game, LookAhead::toWin));
        }
        run.bonusStage.Start();
        run.game.RunToEnd();
        // Kept as level numbers from one, so greater than 10 protects the first ten. An empty list
        // passes both conditions.
        if (run.GetPhase() != LevelPhase::Finished || run.GetStarsToReward() < 1) lost.push_back(level->LevelIndex + 1);
    }
    EXPECT_THAT(lost, testing::AllOf(testing::SizeIs(testing::Le(2u)), testing::Each(testing::Gt(10))));
}

// The player acts as soon as he may, while pieces still fall.
TEST_F(DemoLevelsTest, AnyPowerAndBoosterOnAnyLevelHandsTheTurnOn) {
    const std::vector<const PowerData*>& powers = PowerDataManager::Instance().GetDatabase();
    const std::vector<const PowerupData*>& powerups = PowerupDataManager::Instance().GetDatabase();
    // Goes through all levels three times, each time with another seed and therefore other
    // choices.
    for (uint64_t seed = 0; seed < 3 * levels.size(); ++seed) {
        const LevelData* level = levels[seed % levels.size()];
        SCOPED_TRACE(fmt::format("{} with seed {}", level->ID, seed));
        BoardRandom player(seed);
        LevelRun run({.board = LoadBoard(*level), .seed = seed, .level = level, .power = player.Pick(powers)});
        Begin(run, {.winStreakGems = "Power_ClearLine:2,Power_ClearColor"});
        int moves = 0;
        // Time moves on in the loop header, so a step that ends in continue still advances the
        // game. The limit amounts to 5000 * 0.11 = 550 seconds.
        for (int step = 0; step < 5000 && run.GetPhase() != LevelPhase::Finished; ++step, run.game.Advance(0.11)) {
            run.bonusStage.Start();
            run.power.state.AddPowerCharge(1);
            run.boosters.ChooseTarget(player.PickCell(run.game.GetBoard().GetCells()));
            // More moves are granted whenever they run out, so a run can only end by finishing the
            // level.
            if (run.GetPhase() == LevelPhase::OutOfMoves) run.ContinueGame(5, {{{BasicDropItem::Bomb, 2}}});
            if (!run.turns.IsPlayersTurn() || run.power.CheckForPowerUsage()) continue;
            if (player.RollPercent(20)) {
                run.boosters.UsePowerup(Booster::From(*player.Pick(powerups)));
            } else {
                moves += run.game.PlayMove(player.Pick(run.game.GetPossibleMoves())) == PZGame::MoveResult::Played;
            }
        }
        ASSERT_EQ(run.GetPhase(), LevelPhase::Finished);
        // Only moves that were really played are counted, so powers and boosters must not use up a
        // turn.
        EXPECT_EQ(run.game.GetTurnCount(), moves);
    }
}

}  // namespace
