// The endings of a level that no play reaches, and what the analytics hear of a level.

#include "battle/controller/BattleEvents.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/rules/LevelRun.h"
#include "profile/PlayerInfoScript.h"
#include "services/analytics/GRCloudAnalyticsManager.h"
#include "support/LaunchTest.h"

using testing::HasSubstr;

namespace {

struct RecordingSink : AnalyticsSink {
    void Start() override {}
    void Record(const CustomEvent& event) override { lastByName[event.name] = event; }
    void SetPaused(bool) override {}

    std::map<std::string, CustomEvent> lastByName;
};

class LevelGameTest : public LaunchTest {
protected:
    LevelGameTest() {
        Launch();
        AwaitArrival();
        GRCloudAnalyticsManager::Instance()->client.reset(sink);
        GameStateData::Current().SetCurrentLevelData(0);
        Build(R"({"children": [{"use": "audio/Music"}, {"use": "battle/level-stage"}, {"use": "frontend/screen-fade"},
                               {"name": "GRGame", "class": "GRGame", "view": "Board"}]})");
        Play("wait playing 1 within 30");
    }

    RecordingSink* sink = new RecordingSink;
};

TEST_F(LevelGameTest, ABoardWithoutAMoveIsLostWithoutAnOfferOfMoreMoves) {
    GRGame::Instance()->GetRun().OnStuck();
    Play(R"(wait exists "text:No move is possible!"
            wait exists battle_postmatch_simple_defeat
            wait reported)");
    EXPECT_EQ(sink->lastByName["play_ends"].attributes["end_type"], "lose");
}

TEST_F(LevelGameTest, ARestartIsReportedOnceAndShowsNoDefeat) {
    GRGame::Instance()->UpdateServerWithEndLevelLoss(GameEndType::restart);
    GRGame::Instance()->UpdateServerWithEndLevelLoss(GameEndType::quit);
    Play(R"(wait reachable battle_prebattle_popup/Play
            expect gone battle_postmatch_simple_defeat
            expect reported)");
    EXPECT_EQ(sink->lastByName["play_ends"].attributes["end_type"], "restart");
}

TEST_F(LevelGameTest, AFightEndsWonOrLost) {
    Destroy(GRGame::Instance()->GetObject());
    for (const bool win : {true, false}) {
        Analytics::TrackBattleStart();
        Analytics::TrackBattleComplete(win, 0, 0);
        EXPECT_EQ(sink->lastByName["play_ends"].attributes["end_type"], win ? "win" : "lose");
    }
}

TEST_F(LevelGameTest, MovesThatTheServerRefusesAreNotGiven) {
    Play(R"(call GRGame CheatLoseGame
            server refuse -3 at buy_level_moves
            tap PlayOn
            tap Modal/text:OK
            wait reachable PlayOn)");
    EXPECT_EQ(GRGame::Instance()->Continues, 0);
    EXPECT_EQ(GRGame::Instance()->GetRun().GetPhase(), LevelPhase::OutOfMoves);
}

TEST_F(LevelGameTest, ALoneGemThatIsTappedTwiceIsMissedOnce) {
    const PZGame& game = GRGame::Instance()->GetGame();
    CellSet loneGems = game.GetBoard().GetColoredGems();
    for (const PossibleMove& move : game.GetPossibleMoves()) loneGems -= move.cells;
    const std::string tap = "tap-cell " + PZGameGridCell::GetGridCellString(loneGems.GetFirst());
    for (const size_t reports : {1, 0}) {
        Play(tap + " \n frames 2");
        EXPECT_EQ(sink->lastByName.erase("ftue_battle_actions"), reports);
    }
}

TEST_F(LevelGameTest, TheSummaryOfAWinNamesTheLevelThatWasPlayedAndWhatHappenedInIt) {
    Play(R"(play-moves 2
            wait playing 1
            call GRGame CheatLoseGame
            tap PlayOn
            wait playing 1
            call GRGame CheatWinGame
            wait exists battle_postmatch_simple_victory within 60)");
    CustomEvent& start = sink->lastByName["play_starts"];
    CustomEvent& end = sink->lastByName["play_ends"];
    EXPECT_EQ(start.attributes["character_id"], "CH_comet");
    EXPECT_EQ(sink->lastByName["continue"].attributes["play_id"], start.attributes["play_id"]);
    EXPECT_EQ(end.attributes["play_id"], start.attributes["play_id"]);
    EXPECT_EQ(end.attributes["level_name"], "Level1");
    EXPECT_EQ(end.metrics["num_moves"], 2);
    EXPECT_EQ(end.metrics["continues"], 1);
    EXPECT_THAT(end.attributes["pieces_cleared"], HasSubstr("Red:"));
    EXPECT_THAT(end.attributes["objectives"], HasSubstr(",objective_3_goal:0, objective_3_remaining:0"));
}

}  // namespace
