/*
 * Checks the demo content by loading its boards and playing its levels to the end. The fixture
 * reads the tables once per test, and every board is loaded from the file that its row names. Two
 * kinds of player drive the runs: a search for the best move, which shows that the levels can be
 * won, and a reckless one, which shows that games end and that frame length does not change their
 * result. Seeds come from level indices or loop counters, so a failure can be played again.
 */
#include <gmock/gmock.h>

#include <set>

#include "battle/board/rules/flow/LookAhead.h"
#include "battle/board/tables/LevelSequenceData.h"
#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/tables/PowerData.h"
#include "inventory/tables/ConsumableData.h"
#include "support/DemoTables.h"
#include "support/LogCapture.h"
#include "tests/battle/level/rules/RecklessPlayer.h"

namespace {

class DemoLevelsTest : public testing::Test {
protected:
    DemoLevelsTest() { content.ReadTables(); }

    std::shared_ptr<const LevelBoardDef> LoadBoard(const LevelData& level) const {
        return LevelBoardDef::LoadFromFile(ContentFolder::Demo().GetRoot() / level.LevelFile, content);
    }

    // The order matters: the game settles before the run begins, and whatever the run sets off at
    // its start is played out before the first move is looked for.
    static void Begin(LevelRun& run) {
        run.game.StartGame();
        run.game.RunToEnd();
        run.Begin();
        run.game.RunToEnd();
    }

    const DemoTables tables;
    const std::vector<const LevelData*>& levels = LevelDataManager::Instance().GetDatabase();
    const std::vector<const LevelSequenceData*>& rounds = LevelSequenceDataManager::Instance().GetDatabase();
    BoardContent content;
};

TEST_F(DemoLevelsTest, EveryBoardIsALevelThatTheFirstWrestlerCanChargeOn) {
    std::set<std::string> files;
    std::vector<const LevelData*> all = levels;
    all.insert(all.end(), rounds.begin(), rounds.end());
    for (const LevelData* level : all) {
        // A set, so a board that several rows share is counted once when the files are compared
        // with the folder.
        files.insert(level->LevelFile);
        EXPECT_THAT(LoadBoard(*level)->GetUsedColorGemTypes(), testing::Contains(GemType::Yellow)) << level->ID;
        // Equal neighbours pass as sorted. With the lowest threshold above zero, the others are
        // above it too.
        EXPECT_TRUE(level->StarScores[0] > 0 && std::ranges::is_sorted(level->StarScores)) << level->ID;
    }
    const std::filesystem::directory_iterator folder(ContentFolder::Demo().GetRoot() / "levels");
    // Equal counts also catch a board in the folder that no row names.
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
        // The settling is the loop's step, so the phase is read only after the last move has
        // played out.
        for (Begin(run); run.GetPhase() == LevelPhase::Turn; run.game.RunToEnd()) {
            run.game.PlayMove(LookAhead::FindBestMove(run.game, LookAhead::toWin));
        }
        run.bonusStage.Start();
        run.game.RunToEnd();
        if (run.GetPhase() != LevelPhase::Finished || run.GetStarsToReward() < 1) lost.push_back(level->LevelIndex + 1);
    }
    // Level numbers count from 1 here. An empty list passes both conditions.
    EXPECT_THAT(lost, testing::AllOf(testing::SizeIs(testing::Le(2u)), testing::Each(testing::Gt(10))));
}

TEST_F(DemoLevelsTest, ARecklessPlayerAlwaysComesToAnEndAndToTheSameAtAnyFrameRate) {
    const LogCapture log;
    std::vector<const PowerData*> powers = PowerDataManager::Instance().GetDatabase();
    std::erase_if(powers, [](const PowerData* power) { return power->ID.ends_with("_Else"); });
    // Each level meets each power once: with 3 levels, seed 4 gives level index 1 and power index
    // 1.
    for (uint64_t seed = 0; seed < levels.size() * powers.size(); ++seed) {
        const LevelData* level = levels[seed % levels.size()];
        const PowerData* power = powers[seed / levels.size()];
        SCOPED_TRACE(fmt::format("{} with {} and seed {}", level->ID, power->ID, seed));
        const LevelSetup setup{.board = LoadBoard(*level), .seed = seed, .level = level, .power = power};
        RecklessPlayer player(setup, {.ticksPerFrame = 17, .skipsBonusStage = false});
        player.Play();
        const LevelRun& run = player.run;
        // A stopped run skips these checks but can still be replayed below.
        if (run.GetPhase() != LevelPhase::Stopped) {
            EXPECT_TRUE(player.IsOver()) << GetEnumName(run.GetPhase());
            EXPECT_TRUE(run.game.IsSettled()) << "A token is still held";
            EXPECT_EQ(run.game.GetTurnCount(), player.movesMade);
            EXPECT_EQ(player.boostersSeen, player.paymentsDone);
        }

        // One game in five is played again in long frames, and without watching its bonus stage.
        if ((seed + seed / levels.size()) % 5 != 0) continue;
        // Adding the power's index moves the choice along: with 10 levels, the first power replays
        // level indices 0 and 5, the second 4 and 9.
        RecklessPlayer hasty(setup, {.ticksPerFrame = 333, .skipsBonusStage = true});
        hasty.Play();
        EXPECT_TRUE(hasty.record == player.record);
        EXPECT_TRUE(hasty.phases == player.phases);
        EXPECT_EQ(hasty.run.game.GetBoard().GetScore(), run.game.GetBoard().GetScore());
    }
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

}  // namespace
