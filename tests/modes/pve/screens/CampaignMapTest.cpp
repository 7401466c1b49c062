#include "core/language/Language.h"
#include "engine/files/Assets.h"
#include "engine/templates/Templates.h"
#include "frontend/home/MainMenuController.h"
#include "modes/fightcards/FightCardManager.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/screens/map/MapCylinderController.h"
#include "modes/pve/screens/map/MapCylinderNodeScript.h"
#include "modes/pve/screens/map/MapCylinderSpinWithMouse.h"
#include "modes/pve/screens/map/MapPresentations.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tiles/MapExperienceController.h"
#include "support/ProfileTest.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/scenes/Homecoming.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using enum MapProgression;
using States = std::vector<MapProgression>;

/// The funfair's third quest leads on to the fifth, and aside to the fourth, which asks for a red wrestler.
class CampaignMapTest : public ProfileTest {
protected:
    CampaignMapTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Instantiate("ui/services");
        Instantiate("frontend/bars");
        Build(R"({"class": "MainMenuController", "enabled": false})");
        ReceiveRoster({"CH_comet"});
    }

    static const QuestData* Quest(int number, int difficulty = 0) {
        return QuestDataManager::GetDataWithDifficulty(fmt::format("Q_Book_1_B_00{}", number), difficulty);
    }
    static MapCylinderController& Map() { return *MapCylinderController::Instance(); }
    static float Angle() { return Map().CylinderSpinScript->spin.GetAngle(); }
    static const QuestData* Selected() { return Map().ClickedTile ? Map().ClickedTile->MapNodeData->quest : nullptr; }

    static States GetStates() {
        States states;
        for (const LeagueMap::Node& node : Map().GetMap().nodes) states.push_back(node.ProgressionStatus);
        return states;
    }

    /// These were won long ago.
    void Won(std::initializer_list<int> numbers) {
        for (const int number : numbers) progress.AddQuestToCompList(0, Quest(number), 1);
    }

    void Open(int difficulty = 0) {
        MapCylinderController::OpenCylinderMap(nullptr, difficulty, Quest(1)->League);
        ASSERT_TRUE(RunUntil(MapCylinderController::IsOnTop));
    }

    void ComeBackFromWin(int number) {
        Campaign::OnQuestStarted(Quest(number)->ID);
        Campaign::ProcessUnlocks(Quest(number)->ID, 3);
        Homecoming::Set({ReturnLocation::Map});
        Open();
    }

    void Close() {
        UIManager::Instance()->TopScreen()->CloseScreen();
        ASSERT_TRUE(RunUntil([] { return !MapCylinderController::Instance(); }));
    }

    GRPVEProgressionData& progress = Campaign::Progress();
};

TEST_F(CampaignMapTest, NodesFollowTheProgressAndTheRosterAndTheFurthestQuestIsSelected) {
    Won({1, 2, 3});
    Open();
    RunSeconds(2);
    EXPECT_EQ(GetStates(), (States{Completed, Completed, Completed, UnlockedCantPlay, Unlocked, Locked}));
    EXPECT_EQ(Selected(), Quest(5));
    EXPECT_EQ(Angle(), Map().ClickedTile->MapNodeData->GetAngleToFocus());
    Play(R"(expect text StarTallyText "3/18")");

    ReceiveRoster({"CH_comet", "CH_diva"});
    Map().Repopulate();
    EXPECT_EQ(GetStates()[3], Unlocked);
}

TEST_F(CampaignMapTest, ALockedLeagueSaysWhyAndOpensNothing) {
    Open();
    RunSeconds(1);
    EXPECT_EQ(GetStates(), States(6, Locked));
    EXPECT_FALSE(progress.IsQuestUnlocked(0, Quest(1)));
    Play(R"(expect text lockedText contains "beat the boss"
            expect gone Go
            tap Q_Book_1_B_001/ring
            tap Go
            wait exists "text:Win the match before this one first.")");
    EXPECT_FALSE(player.StateData.CurrentActiveQuest);
}

TEST_F(CampaignMapTest, ADragTurnsTheMapWithinItsLimitsAndATapSelectsAndTurns) {
    Won({1});
    Open();
    RunSeconds(2);
    const float start = Angle();
    Play("drag Q_Book_1_B_002/ring by 0 -140 \n wait 1");
    EXPECT_NEAR(Angle(), start + 10, 1.5f);
    EXPECT_EQ(Selected(), Quest(2));

    Play("tap Q_Book_1_B_003/ring \n wait 1.1 \n expect text matchName contains 2-3");
    EXPECT_EQ(Angle(), Map().GetMap().nodes[2].GetAngleToFocus());
    EXPECT_FALSE(Map().ShowQuestInfo(Quest(1)->ID));

    Play("flick 320 800 by 0 -380 \n flick 320 800 by 0 -380 \n wait 3");
    EXPECT_EQ(Angle(), Map().GetMap().FindLastBoss()->GetAngleToFocus());
}

TEST_F(CampaignMapTest, AFirstWinLandsItsStarsOpensItsRoadsAndSelectsTheNextQuestOnce) {
    Won({1, 2});
    ComeBackFromWin(3);
    RunFrames(3);
    EXPECT_TRUE(InputLock::IsLocked());
    EXPECT_EQ(GetStates()[4], Locked);
    Play(R"(expect gone Q_Book_1_B_003/Star
            wait exists Q_Book_1_B_003/Star[2])");
    EXPECT_EQ(GetStates()[4], Locked);

    ASSERT_TRUE(RunUntil([] { return !InputLock::IsLocked(); }, 5));
    EXPECT_EQ(GetStates(), (States{Completed, Completed, Completed, UnlockedCantPlay, Unlocked, Locked}));
    EXPECT_EQ(Selected(), Quest(5));

    Close();
    Open();
    RunSeconds(0.5);
    EXPECT_FALSE(InputLock::IsLocked());
}

TEST_F(CampaignMapTest, ADeadEndLeadsBackToTheMainRoadAndATapHurriesTheShow) {
    Won({1, 2, 3});
    ComeBackFromWin(4);
    RunSeconds(0.3);
    robot.Press({320, 900});
    RunFrames(3);
    robot.Release();
    RunFrames(3);
    EXPECT_FALSE(InputLock::IsLocked());
    EXPECT_EQ(Selected(), Quest(5));
}

TEST_F(CampaignMapTest, AFirstWinOnAScreenAboveIsShownOnTheWayBack) {
    Won({1});
    Open();
    UIManager::Instance()->QueuePush("frontEnd_roster_default");
    RunSeconds(1);
    progress.ProcessUnlocks(0, Quest(2), 3);
    UIManager::Instance()->TopScreen()->CloseScreen();
    Play(R"(wait reachable Go
            wait exists Q_Book_1_B_002/Star[2]
            wait gone Q_Book_1_B_003/lockMark
            wait text matchName contains 2-3)");
    EXPECT_FALSE(progress.IsQuestInNewList(0, Quest(2), GRPVEProgressionData::CLEAR_FIRSTTIME_KEY));
}

TEST_F(CampaignMapTest, AShowThatIsCutShortAtAnyMomentLetsGoOfTheInputAndLeavesTheTrueStates) {
    Won({1, 2});
    for (const double seconds : {0.1, 1.0, 2.0, 3.0}) {
        progress.AddQuestToNewList(0, Quest(3), GRPVEProgressionData::CLEAR_FIRSTTIME_KEY);
        ComeBackFromWin(3);
        RunSeconds(seconds);
        UIManager::Instance()->QueuePush("frontEnd_roster_default");
        RunSeconds(1);
        EXPECT_FALSE(InputLock::IsLocked()) << seconds;
        UIManager::Instance()->TopScreen()->CloseScreen();
        RunSeconds(1);
        EXPECT_FALSE(InputLock::IsLocked()) << seconds;
        EXPECT_EQ(GetStates()[4], Unlocked) << seconds;
        EXPECT_EQ(Selected(), Quest(5)) << seconds;
        Close();
    }
}

TEST_F(CampaignMapTest, ABossesUnlocksArePresentedOnlyStraightAfterTheBattle) {
    Won({1, 2, 3, 4, 5});
    ComeBackFromWin(6);
    Play(R"(wait exists "text:Tour complete!"
            expect text Words contains "harder difficulty"
            expect text Words contains "next tour"
            wait exists continuePrompt
            tap Advance
            wait gone frontEnd_cylinder
            wait reachable "text:The Harbour")");
    EXPECT_FALSE(progress.GetUnlockFeature(GRPVEProgressionData::UNLOCK_LEAGUE_KEY));
    EXPECT_TRUE(Homecoming::IsOver());

    progress.SetUnlockFeature(GRPVEProgressionData::UNLOCK_BOOK_KEY, "Book_2");
    Open();
    Play("wait 3 \n expect gone Modal");
    EXPECT_FALSE(progress.GetUnlockFeature(GRPVEProgressionData::UNLOCK_BOOK_KEY));
}

TEST_F(CampaignMapTest, TheSwitchShowsTheHardQuestsAndABattleReturnsToThem) {
    Won({1, 2, 3, 4, 5, 6});
    Open();
    Play(R"(tap DifficultySelectHard
            wait text StarTallyText "0/18"
            wait exists Go)");
    EXPECT_EQ(Selected(), Quest(1, 1));
    EXPECT_EQ(account.GameDifficulty, 1);
    EXPECT_EQ(UIManager::Instance()->TopScreen()->GetInfoParam().Get<int>("Difficulty"), 1);
}

TEST_F(CampaignMapTest, AnExhaustedQuestOffersItsRefreshUntilTheTimeHasCome) {
    const QuestData* quest = Quest(1, 1);
    progress.AddUnlockedLeague(1, quest->League);
    progress.AddQuestToCompList(1, quest, 3);
    progress.CountPlays(1, quest, quest->ReplayLimit - 1);
    MapCylinderController::OpenCylinderMap(quest, 1);
    Play(R"(wait text QuestInfo/note "Wins left: 1"
            expect exists Go)");

    progress.CountPlays(1, quest, 1);
    Map().Repopulate();
    Play(fmt::format("expect gone Go \n expect text Unlock contains {}", quest->RefreshCost));

    now = progress.GetLimitedPlayInfo(1, quest)->refreshTime;
    Play("wait exists Go \n expect gone Unlock \n expect gone QuestInfo/timer");
}

TEST_F(CampaignMapTest, ALeagueWithoutAMapSaysSoAndCloses) {
    LeagueData league;
    league.ID = league.Name = "Nowhere";
    MapCylinderController::OpenCylinderMap(nullptr, 0, &league);
    Play(R"(wait text Modal/body contains "no map"
            tap Modal/text:OK
            wait gone Map
            wait gone Modal)");
    EXPECT_FALSE(InputLock::IsLocked());
}

TEST_F(CampaignMapTest, AThemeWithoutPicturesStillShowsTheLeague) {
    const Hold damage = Assets::Damage("templates/map/themes/fair.json", R"({"use": "map/theme"})");
    Won({1});
    Open();
    Play("wait reachable Q_Book_1_B_002/ring");
}

TEST_F(CampaignMapTest, AFightCardWithoutPrizesShowsNone) {
    FightCardDataManager::Instance().LoadText(R"([{"FightCardID": "Card", "LeagueID": "League_Lunch"}])");
    Build(R"({"class": "FightCardManager"})");
    FightCardManager::Instance()->RebuildCurrentFightCards();
    MapCylinderController::OpenCylinderMap(nullptr, 0, LeagueDataManager::Instance().GetData("League_Lunch"));
    Play("wait exists FightCardDisplay \n expect gone FightCardRewards");
}

TEST_F(CampaignMapTest, WhatTheFactionGetsFliesAndIsGone) {
    Open();
    MapExperienceController::CreateMapExpPresentation(0, 7);
    Play("wait text FlyingReward 7 \n wait gone FlyingReward within 3");
}

TEST_F(CampaignMapTest, ARatingIsAskedForOnlyWithAStarBeyondTheFirstBoss) {
    progress.AddQuestToCompList(0, QuestDataManager::GetDataWithDifficulty("Q_Book_1_A_006", 0), 1);
    EXPECT_FALSE(Campaign::IsRatingRequestRequired());
    Won({1});
    EXPECT_TRUE(Campaign::IsRatingRequestRequired());
}

TEST_F(CampaignMapTest, EveryDemoLeagueHasAMapWithAllItsQuestsOnTheRoad) {
    Open();
    for (const LeagueData* league : LeagueDataManager::Instance().GetDatabase()) {
        // The tournament's fights lie on no map.
        if (league->QuestLine == QuestLineEnum::Special) continue;
        ASSERT_TRUE(Map().Populate(*league, 0, nullptr)) << league->ID;
        const LeagueMap& map = Map().GetMap();
        EXPECT_EQ(map.nodes.size(), league->GetQuests(0).size()) << league->ID;
        for (const LeagueMap::Node& node : std::span(map.nodes).subspan(1))
            EXPECT_TRUE(map.GetPrevQuest(node)) << node.quest->ID;
    }
}

}  // namespace
