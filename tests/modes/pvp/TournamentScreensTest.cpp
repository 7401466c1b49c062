#include "core/language/Language.h"
#include "modes/lineup/tiles/OpponentCarousel.h"
#include "modes/pvp/PVPHubController.h"
#include "modes/pvp/rules/StoredLineUp.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "net/protocol/FightRecords.h"
#include "profile/save/GRMultiplayerData.h"
#include "profile/save/Saved.h"
#include "roster/LineupHost.h"
#include "support/ProfileTest.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using testing::ElementsAre;

class TournamentScreensTest : public ProfileTest {
protected:
    TournamentScreensTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Build(R"({"class": "BoostController", "children": [
            {"use": "audio/Sound"}, {"use": "ui/services"}, {"class": "PVPHubController"}]})");
        ReceiveRoster({"CH_comet", "CH_diva", "CH_yeti", "CH_oma", "CH_chef", "CH_owl"});
        const Ref<PVPHubController> tournaments = PVPHubController::Instance();
        tournaments->ActiveTournament = std::make_shared<PVPTournamentEntry>(
            *PVPScheduleDataManager::Instance().FindTournamentAt(QZUtils::ServerTimeUtc()));
        tournaments->Player = GRTournamentPlayerData{.playerName = "Coach", .rankpoint = 1000};
        tournaments->RequestedOpponents = {MakeOpponent("Big Sock", 5), MakeOpponent("Noodle", 3),
                                           MakeOpponent("Gran Tornado", 1)};
    }

    GROpponentData MakeOpponent(std::string name, int teamSize) const {
        GROpponentData opponent{.ID = name, .playerName = name, .rankpointWinDelta = 20, .rankpointLoseDelta = -10};
        for (const WrestlerPtr& wrestler : inventory.GetWrestlers().first(teamSize))
            opponent.wrestlerData.push_back(StoredLineUp::Write(*wrestler));
        return opponent;
    }

    WrestlerPtr Get(std::string_view key) const { return inventory.GetWrestler(fmt::format("CH_{}", key)); }

    LineupHost& Open(const ScreenInfo& info = {}) {
        UIManager::Instance()->QueuePush("frontEnd_pvp_offensive", info);
        Play("wait exists frontEnd_pvp_offensive \n wait 0.5");
        return *LineupHost::Find();
    }
};

TEST_F(TournamentScreensTest, ASaveWhileTheDefenceIsEditedMovesNobody) {
    GRMultiplayerData& saved = Saved<GRMultiplayerData>();
    saved.DefensiveSS = {Get("comet"), Get("diva"), Get("yeti")};
    LineupHost& host = Open(ScreenInfo().Add("isDefensive", true));
    host.Place(Get("comet"), 4);
    saved.UpdateMultiplayerData();
    host.OnLineupChanged();
    EXPECT_THAT(host.GetLineup(), ElementsAre(nullptr, Get("diva"), Get("yeti"), nullptr, Get("comet")));
    EXPECT_THAT(saved.DefensiveSS, ElementsAre(Get("comet"), Get("diva"), Get("yeti"))) << "It is not confirmed yet";
}

TEST_F(TournamentScreensTest, WhoeverHasNeverPickedATeamAttacksWithHisBest) {
    Saved<GRMultiplayerData>().DefensiveSS = {Get("comet"), Get("diva")};
    Get("owl")->SetLevel(20);
    Get("comet")->SetCurrentHP(0);
    const std::vector<WrestlerPtr> team = Open().GetLineup();
    EXPECT_EQ(team.front(), Get("owl"));
    EXPECT_EQ(std::ranges::count(team, Get("comet")), 0) << "He is hurt";
}

TEST_F(TournamentScreensTest, TheOpponentInTheMiddleIsTheOneWhoIsAttacked) {
    Saved<GRMultiplayerData>().OffensiveSS = {Get("yeti")};
    const LineupHost& host = Open();
    EXPECT_THAT(host.GetLineup(), ElementsAre(Get("yeti"), nullptr, nullptr, nullptr, nullptr));
    Play("expect value Start interactable false \n tap SkipRide \n expect value Start interactable true");
    EXPECT_EQ(host.GetOpponents().size(), 5);
    Play("tap Next \n wait text OpponentNumLabel contains \"2 of 3\"");
    EXPECT_EQ(host.GetOpponents().size(), 3);
    Play("flick Ring by -200 0 \n wait text OpponentNumLabel contains \"3 of 3\" \n wait 1");
    EXPECT_EQ(host.GetOpponents().size(), 1);
    Play("tap Next \n wait text OpponentNumLabel contains \"1 of 3\"");
    EXPECT_EQ(host.GetOpponents().size(), 5) << "The ring has no end";

    PVPHubController::Instance()->ApplyResult({});
    EXPECT_TRUE(PVPHubController::Instance()->RequestedOpponents.empty()) << "After a match, the server has others";
}

TEST_F(TournamentScreensTest, TheHubTellsTheWayToTheNextLeagueAndHowTheOwnHasChanged) {
    struct Case {
        std::string_view lastLeague;
        std::string_view league;
        int points;
        std::string expected;
    };
    const Case cases[] = {
        {"Unranked", "Unranked", 1019, "expect gone NewLeague \n expect text standing contains \"31 to Bronze\""},
        {"Unranked", "League_Bronze", 1060, "wait text NewLeague \"Up you go!\" \n expect text RankPoint 1,060"},
        {"League_Gold", "League_Steel", 1490,
         "wait text NewLeague \"One step down\" \n expect text standing contains \"10 to Gold\""},
        {"League_Gold", "League_Gold", 1600,
         "expect gone NewLeague \n expect text standing contains \"The top league\""}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.expected);
        PVPHubController::SetLastShownLeague(*PVPLeaderboardDataManager::Instance().GetData(c.lastLeague));
        PVPHubController::Instance()->Player->leagueID = c.league;
        PVPHubController::Instance()->Player->rankpoint = c.points;
        UIManager::Instance()->QueuePush("frontEnd_pvp_hub", ScreenInfo().Add("isEntered", true));
        Play("wait exists frontEnd_pvp_hub \n wait 2.2 \n " + c.expected);
        Play("wait 3 \n expect gone NewLeague \n key Back \n wait gone frontEnd_pvp_hub");
    }
}

TEST_F(TournamentScreensTest, WhoeverSkipsTheRideMeetsTheOneWithWhomItWouldHaveEnded) {
    Open();
    const auto carousel = UIManager::Instance()->TopScreen()->GetObject().GetComponentInChildren<OpponentCarousel>();
    std::string met;
    carousel->settled.Connect(carousel.Get(), [&] { met = carousel->GetChosen()->id; });
    Play("wait text OpponentNumLabel contains \"3 of 3\" \n tap SkipRide");
    EXPECT_EQ(met, "Big Sock");
}

}  // namespace
