#include "core/language/Language.h"
#include "core/time/ServerClock.h"
#include "engine/input/Things.h"
#include "engine/storage/Preferences.h"
#include "mail/SampleMail.h"
#include "social/feud/SampleFeud.h"
#include "social/feud/tables/FactionFeudScoring.h"
#include "social/feud/tiles/BrawlTiles.h"
#include "support/ProfileTest.h"
#include "ui/framework/screens/UIManager.h"

namespace {

/// In the sample, the player fights the first line-up of Señor Nap, and a mate fights one of Gran Tornado.
class BrawlTest : public ProfileTest {
protected:
    BrawlTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Build(R"({"class": "BoostController", "children": [{"use": "audio/Sound"}, {"use": "ui/services"}]})");
        MakeSampleFeud(FactionFeudManager::State::Brawling);
    }
};

TEST_F(BrawlTest, TheBoardOpensWithTheFightsThatThePlayerHasSeenLast) {
    Preferences::DeleteAll();
    const Ref<SceneObject> board = Show(R"({"use": "screens/frontEnd_factionfeud_brawl_tile"})");
    Play("expect gone \"text:vs Gran Tornado\" \n wait exists \"text:vs Gran Tornado\" \n wait 0.5");
    Destroy(board);
    Show(R"({"use": "screens/frontEnd_factionfeud_brawl_tile"})");
    Play("expect exists \"text:vs Gran Tornado\"");
}

TEST_F(BrawlTest, ALineupWithoutWrestlersTakesNoRoom) {
    FactionFeudMember member = FactionFeudManager::Instance()->GetTeam()->members.front();
    member.lineups.at(1).wrestlers.assign(2, nullptr);
    const auto block = Show(R"({"use": "feud/brawl-ally"})")->GetComponent<FactionFeudStrikeGroupScript>();
    block->Populate(member);
    std::vector<bool> areShown;
    for (const auto& team : block->GetTeams()) areShown.push_back(team->GetObject().IsActiveSelf());
    EXPECT_EQ(areShown, (std::vector{true, false, true}));
}

TEST_F(BrawlTest, NobodyCanFightALineupThatIsTakenOrBeaten) {
    const FeudMatchupPtr rivals = FactionFeudManager::Instance()->GetOpponentTeam();
    const std::string taken = rivals->members.at(1).lineups.at(1).id;
    UIManager::Instance()->QueuePush("frontEnd_factionfeud_offensive", ScreenInfo().Add("feudOppTeamId", taken));
    Play("wait exists frontEnd_factionfeud_offensive \n wait text OpponentNumLabel contains \"of 8\"");
}

// The brawl stays open for the fights that have begun.
TEST_F(BrawlTest, NobodyBeginsAFightWhenTimeIsUp) {
    Show(R"({"use": "screens/frontEnd_factionfeud_brawl_tile"})");
    QZUtils::UpdateServerTime(FactionFeudManager::Instance()->GetOpponentTeam()->endTime);
    Play(R"(wait exists "text:Time's up!"
            tap Battle
            wait exists "text:Time is up. Only the fights that have begun still count.")");
    QZUtils::UpdateServerTime(QZUtils::DeviceTimeUtc());
}

TEST_F(BrawlTest, AShowGoesOnWhenWhatItShowsHasEnded) {
    // The prizes have been taken out of the mail already, so nothing is left to collect.
    SampleMail::Fill();
    using Show = FactionFeudManager::Show;
    using State = FactionFeudManager::State;
    const struct {
        Show show;
        State state;
        const char* button;
    } cases[] = {{Show::OpponentFound, State::Brawling, "TapToContinueRoot"},
                 {Show::BrawlEnd, State::Brawling, "TapToContinueRoot"},
                 {Show::FeudEnd, State::Inactive, "TapToContinueRoot"}};
    for (const auto& [show, state, button] : cases) {
        SCOPED_TRACE(static_cast<int>(show));
        MakeSampleFeud(state);
        UIManager::Instance()->QueuePush("frontEnd_factionFeud_warAnims", ScreenInfo().Add("show", show));
        Play("wait exists frontEnd_factionFeud_warAnims \n wait 0.2");
        FeudStateMessage news;
        for (auto* team : {&news.currentTeam, &news.opponentTeam, &news.previousTeam, &news.previousOpponentTeam})
            team->emplace();
        news.factionStandings.emplace();
        FactionFeudManager::Instance()->SetState(news);
        Play(fmt::format("tap {} \n wait gone frontEnd_factionFeud_warAnims", button));
    }
}

TEST_F(BrawlTest, AFightOfOneAgainstOneFirstAsksForTheOpponent) {
    UIManager::Instance()->QueuePush("frontEnd_factionfeud_event");
    Play("wait exists frontEnd_factionFeud_opponentSelection");
}

TEST_F(BrawlTest, TheRulesMayStandInAnyOrder) {
    const auto rules = FactionFeudScoringDataManager::Instance().getDataForScoringId("Feud_Score");
    auto& forOneStar = const_cast<FactionFeudScoringData&>(*rules.at(1));
    auto& forFiveStars = const_cast<FactionFeudScoringData&>(*rules.at(5));
    std::swap(forOneStar.InValue, forFiveStars.InValue);
    std::swap(forOneStar.OutValue, forFiveStars.OutValue);
    UIManager::Instance()->QueuePush("frontEnd_factionfeud_brawl_help");
    Play("wait text ScoreAmtText[1] \"+ 50\" \n expect text ScoreAmtText[5] \"+ 150\"");
}

}  // namespace
