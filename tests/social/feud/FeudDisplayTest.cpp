#include "core/language/Language.h"
#include "engine/input/Things.h"
#include "modes/fightcards/IFightCards.h"
#include "social/feud/SampleFeud.h"
#include "social/feud/screens/FactionFeudController.h"
#include "social/feud/screens/FeudDisplay.h"
#include "support/ProfileTest.h"
#include "tutorial/PopupTipsController.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using State = FactionFeudManager::State;

TEST(FeudDisplayTest, FollowsFromTheStateOfTheFeudAndFromWhatThePlayerHasDone) {
    constexpr bool joined = true, claimed = true;
    const struct {
        State state;
        bool isJoined, hasClaim;
        FeudDisplay display;
        FeudMove moveFromUnjoined;
    } cases[] = {
        {State::Upcoming, !joined, !claimed, FeudDisplay::PendingUnjoined, FeudMove::Redraw},
        {State::Active, !joined, !claimed, FeudDisplay::PendingUnjoined, FeudMove::Redraw},
        {State::Active, joined, !claimed, FeudDisplay::PendingJoined, FeudMove::Redraw},
        {State::Searching, joined, !claimed, FeudDisplay::PendingSearching, FeudMove::Redraw},
        {State::Searching, !joined, !claimed, FeudDisplay::PendingSearching, FeudMove::Redraw},
        {State::Brawling, joined, !claimed, FeudDisplay::BrawlingNoOpp, FeudMove::ChangePage},
        {State::Brawling, joined, claimed, FeudDisplay::BrawlingClaimedOpp, FeudMove::ChangePage},
        {State::Brawling, !joined, !claimed, FeudDisplay::BrawlingNoOpp, FeudMove::ChangePage},
        {State::Inactive, joined, !claimed, FeudDisplay::Ended, FeudMove::Close},
    };
    for (const auto& [state, isJoined, hasClaim, display, move] : cases) {
        SCOPED_TRACE(fmt::format("state {}, joined {}, claimed {}", static_cast<int>(state), isJoined, hasClaim));
        EXPECT_EQ(GetFeudDisplay(state, isJoined, hasClaim), display);
        EXPECT_EQ(GetFeudMove(FeudDisplay::PendingUnjoined, display), move);
    }
    EXPECT_EQ(GetFeudMove(FeudDisplay::BrawlingNoOpp, FeudDisplay::BrawlingClaimedOpp), FeudMove::Redraw);
    EXPECT_EQ(GetFeudMove(FeudDisplay::BrawlingNoOpp, FeudDisplay::PendingJoined), FeudMove::ChangePage);
}

TEST(FeudStandingsTest, TheOwnFactionTakesTheLastPlaceIfItStandsBelowTheOthers) {
    std::vector<FactionFeudLeaderboardEntryData> leaderboard;
    for (int rank = 1; rank <= 9; ++rank) leaderboard.push_back({.rank = rank});
    const struct {
        size_t factionCount;
        int ownRank;
        std::vector<int> ranks;
    } cases[] = {{9, -1, {1, 2, 3, 4}}, {9, 2, {1, 2, 3, 4}}, {9, 5, {1, 2, 3, 5}},
                 {9, 9, {1, 2, 3, 9}},  {2, 2, {1, 2}},       {0, -1, {}}};
    for (const auto& [factionCount, ownRank, ranks] : cases) {
        SCOPED_TRACE(fmt::format("{} of {}", ownRank, factionCount));
        const std::vector shown(leaderboard.begin(), leaderboard.begin() + static_cast<std::ptrdiff_t>(factionCount));
        std::vector<int> shownRanks;
        for (const auto& entry : FindTopFactions(shown, ownRank, 4)) shownRanks.push_back(entry.rank);
        EXPECT_EQ(shownRanks, ranks);
    }
}

class FeudHubTest : public ProfileTest {
protected:
    FeudHubTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Build(R"({"class": "BoostController", "children": [{"use": "audio/Sound"}, {"use": "ui/services"}]})");
        PopupTipsController::ViewPopupTip("FeudRules");
    }
};

TEST_F(FeudHubTest, EveryRoutingWordEndsInADrawnHubOrOnAnotherScreen) {
    using Show = FactionFeudManager::Show;
    const struct {
        State state;
        const char* routing;
        const char* screen;
    } cases[] = {
        {State::Upcoming, "", "frontEnd_factionFeud"},
        {State::Upcoming, "selectopponent", "frontEnd_factionFeud"},
        {State::Active, "leaderboard", "frontEnd_factionfeud_leaderboard"},
        {State::Active, "teamsetup", "frontEnd_factionfeud_fightcard"},
        {State::Searching, "teamsetup", "frontEnd_factionFeud"},
        {State::Searching, "join", "frontEnd_factionFeud"},
        {State::Brawling, "join", "frontEnd_factionFeud"},
        {State::Brawling, "selectopponent", "frontEnd_factionfeud_offensive"},
        {State::Brawling, "nonsense", "frontEnd_factionFeud"},
    };
    for (const auto& [state, routing, screen] : cases) {
        SCOPED_TRACE(fmt::format("state {}, \"{}\"", static_cast<int>(state), routing));
        MakeSampleFeud(state);
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        if (feuds->GetTeam()) FactionFeudManager::MarkSeen(Show::OpponentFound, feuds->GetTeam()->brawlID);
        FactionFeudManager::MarkSeen(Show::BrawlEnd, feuds->GetPreviousTeam()->brawlID);
        UIManager::Instance()->QueuePush("frontEnd_factionFeud", ScreenInfo().Add("routing", routing));
        RunSeconds(2);
        EXPECT_EQ(UIManager::Instance()->TopScreen()->GetTemplateShortName(), screen);
        // Whatever was opened, the hub waits below it, drawn.
        UIManager::Instance()->QueuePopToScreen<FactionFeudController>();
        RunSeconds(1);
        EXPECT_FALSE(FindThings(state == State::Brawling ? "Brawl/Battle" : "frontPage/FeudMember").empty());
        UIManager::Instance()->QueuePopToClearStack();
        RunSeconds(1);
    }
}

TEST_F(FeudHubTest, TheEndOfABrawlIsShownOnlyInItsOwnFeud) {
    MakeSampleFeud(State::Upcoming);
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    EXPECT_EQ(FindUnseenShow(*feuds), FactionFeudManager::Show::BrawlEnd);
    FeudStateMessage news;
    news.feud = FactionFeudDataManager::Instance().GetData(0)->MakeRow("next", now, now + 90, now + 300);
    feuds->SetState(news);
    EXPECT_NE(FindUnseenShow(*feuds), FactionFeudManager::Show::BrawlEnd);
}

TEST_F(FeudHubTest, WhoeverIsBookedOnAFightCardHasToBeReplacedBeforeThePlayerJoins) {
    struct Cards : Component, IFightCards {
        std::optional<Booking> FindBooking(const WrestlerPtr& wrestler) const override {
            if (!wrestler->InFightCard) return std::nullopt;
            return Booking{"League_Lunch", "Lunch", QZUtils::ServerTimeUtc() + std::chrono::hours(9)};
        }
        void OfferToQuit(std::string_view leagueId) override { quitLeague = leagueId; }

        std::string quitLeague;
    };
    const Ref<Cards> cards = Build("{}")->AddComponent<Cards>();
    ReceiveRoster({"CH_mothwing", "CH_oma", "CH_comet", "CH_diva"});
    inventory.GetWrestler("CH_oma")->InFightCard = true;
    MakeSampleFeud(State::Active);
    FactionFeudManager::MarkSeen(FactionFeudManager::Show::BrawlEnd,
                                 FactionFeudManager::Instance()->GetPreviousTeam()->brawlID);
    UIManager::Instance()->QueuePush("frontEnd_factionFeud");
    Play("wait exists \"text:Booked in Lunch\" \n expect gone Join");
    Play("tap PickOthers \n wait exists frontEnd_factionfeud_fightcard");

    // The feud asks for three.
    inventory.GetWrestler("CH_comet")->InFightCard = true;
    UIManager::Instance()->QueuePopToScreen<FactionFeudController>();
    Play("wait exists \"text:Too few are free. Back in 9h\" \n expect gone PickOthers \n tap LeaveCard");
    EXPECT_EQ(std::exchange(cards->quitLeague, ""), "League_Lunch");
    Play("tap \"text:Too few are free. Back in 9h\"");
    EXPECT_EQ(cards->quitLeague, "League_Lunch") << "Nobody can be picked, so the whole tile leads there";
}

TEST_F(FeudHubTest, NothingMovesUnderThePlayersFingerWhenTheFeudGoesOn) {
    MakeSampleFeud(State::Active);
    FactionFeudManager::MarkSeen(FactionFeudManager::Show::BrawlEnd,
                                 FactionFeudManager::Instance()->GetPreviousTeam()->brawlID);
    UIManager::Instance()->QueuePush("frontEnd_factionFeud");
    RunSeconds(2);
    Play("expect text pendingTeamText contains \"1 / 3\" \n press 320 1100");
    MakeSampleFeud(State::Upcoming);
    Play("wait 1 \n expect text pendingTeamText contains \"1 / 3\" \n release");
    Play("wait text pendingTeamText contains \"0 / 3\"");
}

}  // namespace
