#include "modes/pvp/PVPHubController.h"

#include <gmock/gmock.h>

#include "loot/rules/RewardEntry.h"
#include "modes/pvp/TournamentMatch.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "net/transport/QZServerOp.h"
#include "profile/PlayerInfoScript.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/save/GRMultiplayerData.h"
#include "profile/save/Saved.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/LaunchTest.h"

using testing::IsEmpty;

namespace {

/// The running game at its front end, with the real server.
class PVPHubControllerTest : public LaunchTest {
protected:
    PVPHubControllerTest() {
        Launch();
        AwaitArrival();
        Play("server give CH_oma_5 1 \n wait answered");
        tournaments = PVPHubController::Instance();
    }

    Outcome Enter() {
        std::optional<Outcome> outcome;
        tournaments->EnterTournament(Completion([&](Outcome how) { outcome = how; }));
        Play("wait answered");
        RunSeconds(0.5);
        return outcome.value_or(Outcome::Dropped);
    }

    static GRMultiplayerData::LineUp& Defence() { return Saved<GRMultiplayerData>().DefensiveSS; }

    Ref<PVPHubController> tournaments;
};

TEST_F(PVPHubControllerTest, ANewPlayerEntersWithHisFirstWrestlersAndARefusalChangesNothing) {
    Play("server refuse -1 at set_pvp");
    EXPECT_EQ(Enter(), Outcome::Failed);
    EXPECT_THAT(Defence(), IsEmpty());
    Play("tap Modal/text:OK \n wait gone Modal");

    EXPECT_EQ(Enter(), Outcome::Done);
    EXPECT_EQ(Defence().size(), GRResourceData::Current().GetWrestlers().size());
    ASSERT_TRUE(tournaments->Player && tournaments->ActiveTournament);
    EXPECT_EQ(tournaments->GetLeague().ID, tournaments->Player->leagueID);
    // Some servers name no league before the first match, whatever the points.
    Play(R"(server pretend "[[2050, 0, {\"league_id\": \"\", \"elo\": 1500, \"player_name\": \"Nap\"}]]" at get_pvp)"
         " times 2");
    EXPECT_EQ(Enter(), Outcome::Done);
    EXPECT_EQ(tournaments->GetLeague().ID, PVPLeaderboardData::unrankedId);
    EXPECT_EQ(GRPlayerData::Current().MultiplayerPlayerName, "Nap");
    Play(R"(server pretend "[[2001, 0, {\"odd\": 1}, {\"TournamentID\": \"T\"}]]" at get_tournaments)");
    MakeOp(GetTournamentsRequest())->ExecuteQuietly();
    Play("wait answered");
    EXPECT_EQ(tournaments->ActiveTournament->TournamentID, "T");

    const WrestlerPtr oma = GRResourceData::Current().GetWrestler("CH_oma_5");
    Finish([](Ref<PVPHubController> tournaments, WrestlerPtr oma) -> Routine {
        co_await Answer([&](Completion stored) { tournaments->SetDefence({nullptr, oma}, stored); });
    }(tournaments, oma));
    EXPECT_THAT(Defence(), testing::ElementsAre(oma));
}

TEST_F(PVPHubControllerTest, TheServerIsToldOnceThatADefenderHasGotBetter) {
    GRPlayerData::Current().MultiplayerPlayerName = "Nap";
    ASSERT_EQ(Enter(), Outcome::Done);
    const auto isToldOf = [this](const JsonObject& change) {
        tournaments->Player.reset();
        Play(R"(server pretend "[[2040, 0], [2050, 0, {\"elo\": 1500, \"player_name\": \"\"}]]" at set_pvp)");
        GRResourceData::Current().ProcessUpdateWrestler(change);
        RunSeconds(0.5);
        Play("wait answered");
        return tournaments->Player.has_value();
    };
    EXPECT_FALSE(isToldOf({{"ID", "CH_oma_5"}, {"CurrentHP", 5}}));
    EXPECT_TRUE(isToldOf({{"ID", "CH_oma_5"}, {"Xp", 50000}}));
    EXPECT_FALSE(isToldOf({{"ID", "CH_oma_5"}, {"Xp", 50000}}));
}

TEST_F(PVPHubControllerTest, AResultThatCannotBeReadTakesNoPoints) {
    Enter();
    const int points = tournaments->Player->rankpoint;
    ASSERT_GT(points, 0);
    TournamentMatch({}, "").Record({.winorlose = true}, std::array{JsonValue()}, {});
    EXPECT_EQ(tournaments->Player->rankpoint, points);
}

TEST_F(PVPHubControllerTest, APrizeIsFoundWithTheNextMilestoneAndTheNearestLeague) {
    const auto findPrizes = [this] {
        std::vector<IPvp::Prize> prizes;
        tournaments->FindPrizes([](const RewardEntry& reward) { return reward.GetItemID() == "PVPGachaToken"; },
                                [&](IPvp::Prize prize) { prizes.push_back(std::move(prize)); });
        Play("wait answered");
        RunSeconds(0.5);
        return prizes;
    };
    tournaments->RequestTournaments();
    const std::vector<IPvp::Prize> prizes = findPrizes();
    ASSERT_EQ(prizes.size(), 2u);
    EXPECT_EQ(prizes[0].famePoints, 700);
    EXPECT_EQ(prizes[1].leagueId, "League_Steel");

    // A defeat has taken some fame, but that milestone has paid.
    tournaments->Player = GRTournamentPlayerData{.fame = 690, .fameLastMilestone = 700};
    EXPECT_EQ(findPrizes().at(0).famePoints, 3300);
}

}  // namespace
