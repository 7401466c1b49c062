#include "modes/pve/Campaign.h"

#include <gmock/gmock.h>

#include "core/params/MiscParams.h"
#include "engine/canvas/Image.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/LimitedTimeLeagueManager.h"
#include "modes/pve/StaminaManager.h"
#include "modes/pve/rules/CampaignRoute.h"
#include "modes/pve/rules/CircuitTileCell.h"
#include "modes/pve/screens/ModeSelectPVEController.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tiles/PVEBackgroundScript.h"
#include "net/protocol/CampaignRecords.h"
#include "profile/StackCountManager.h"
#include "support/ProfileTest.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using testing::ElementsAre;
using Progress = GRPVEProgressionData;

class CampaignTest : public ProfileTest {
protected:
    static const LeagueData* League(std::string_view id) { return LeagueDataManager::Instance().GetData(id); }

    void WinLeague(std::string_view id, int difficulty = 0, int stars = 2) {
        for (const QuestData* quest : League(id)->GetQuests(difficulty))
            progress.ProcessUnlocks(difficulty, quest, stars);
    }

    Progress& progress = Campaign::Progress();
};

TEST_F(CampaignTest, OnlyAFirstWinIsCelebratedAndTheFlagsOutlastTheSave) {
    const QuestData* quest = Campaign::FindQuest(QuestData::FIRST_QUEST_ID);
    Campaign::StageQuest(*quest);
    Campaign::OnQuestStarted(quest->ID);
    Campaign::ProcessUnlocks(quest->ID, 1);

    Progress loaded;
    loaded.LoadFromDict(progress.ToDict());
    EXPECT_TRUE(loaded.IsQuestInNewList(0, quest, Progress::CLEAR_FIRSTTIME_KEY));
    EXPECT_TRUE(loaded.IsQuestInNewList(0, Campaign::FindFurthestQuest(), Progress::NEW_LABEL_KEY));

    progress.ClearAllFlagInLeague(Progress::CLEAR_FIRSTTIME_KEY, 0, quest->League);
    Campaign::ProcessUnlocks(quest->ID, 3);
    EXPECT_FALSE(progress.IsQuestInNewList(0, quest, Progress::CLEAR_FIRSTTIME_KEY));
    EXPECT_EQ(progress.GetQuestStarCount(0, quest), 3);
}

TEST_F(CampaignTest, ALeagueThatTheServerOpensWithoutQuestsBeginsWithItsFirst) {
    BooksRecord record;
    record.books["Book_1"].difficulties["hard"].leagues["League_Book_1_B"] = {};
    progress.ReadRecord(record);
    EXPECT_TRUE(progress.IsQuestUnlocked(1, QuestDataManager::GetDataWithDifficulty("Q_Book_1_B_001", 1)));
}

TEST_F(CampaignTest, WhatABossOpensIsQueuedForTheMapOnce) {
    WinLeague("League_Book_1_A");
    EXPECT_EQ(progress.GetUnlockFeature(Progress::UNLOCK_LEAGUE_KEY)->feature, "League_Book_1_B");
    EXPECT_EQ(progress.GetUnlockFeature(Progress::UNLOCK_DIFFICULTY_KEY)->value, "1");
    EXPECT_FALSE(progress.GetUnlockFeature(Progress::UNLOCK_BOOK_KEY));
    progress.ClearAllUnlockFeatures();
    WinLeague("League_Book_1_A");
    WinLeague("League_Book_1_C", 2);
    EXPECT_FALSE(progress.GetUnlockFeature(Progress::UNLOCK_LEAGUE_KEY));
    EXPECT_FALSE(progress.GetUnlockFeature(Progress::UNLOCK_DIFFICULTY_KEY));
    EXPECT_EQ(progress.GetUnlockFeature(Progress::UNLOCK_BOOK_KEY)->feature, "Book_2");
}

TEST_F(CampaignTest, AfterTheLastBossTheNextMatchIsAHarderOne) {
    const auto describeNext = [] {
        const QuestData* quest = Campaign::FindNextMatch();
        return fmt::format("{} {}", quest->ID, quest->Difficulty);
    };
    WinLeague("League_Book_1_A");
    EXPECT_EQ(describeNext(), "Q_Book_1_B_001 0");
    for (const LeagueData* league : CampaignRoute::GetChainFrom(QuestData::FIRST_QUEST_ID)) WinLeague(league->ID);
    EXPECT_EQ(describeNext(), "Q_Book_1_A_001 1");
    WinLeague("League_Book_1_A", 1);
    EXPECT_EQ(describeNext(), "Q_Book_1_B_001 1");
    for (const int difficulty : {1, 2}) {
        for (const LeagueData* league : CampaignRoute::GetChainFrom(QuestData::FIRST_QUEST_ID))
            WinLeague(league->ID, difficulty);
    }
    EXPECT_EQ(progress.GetUnlockFeature(Progress::CLEAR_CAMPAIGN_KEY)->feature, CampaignRoute::FindFinale()->ID);
    progress.ClearAllUnlockFeatures();

    // With two stars each, there are still some to win.
    EXPECT_EQ(describeNext(), "Q_Book_1_A_001 0");
    for (const int difficulty : {0, 1, 2}) {
        EXPECT_FALSE(progress.GetUnlockFeature(Progress::CLEAR_CAMPAIGN_KEY));
        for (const LeagueData* league : CampaignRoute::GetChainFrom(QuestData::FIRST_QUEST_ID))
            WinLeague(league->ID, difficulty, 3);
    }
    EXPECT_TRUE(progress.GetUnlockFeature(Progress::CLEAR_CAMPAIGN_KEY));
    EXPECT_EQ(describeNext(), "Q_Book_2_C_006 2");
    progress.CountPlays(2, CampaignRoute::FindFinale(), CampaignRoute::FindFinale()->ReplayLimit);
    EXPECT_EQ(describeNext(), "Q_Book_2_C_005 2") << "The last one cannot be won again today.";
}

TEST_F(CampaignTest, ABooksTileSumsItsLeaguesAndALockedOneNamesTheBookBefore) {
    WinLeague("League_Book_1_A");
    const CircuitTileCell open = CircuitTileCell::GetStarProgress(*League("League_Book_1_A"), progress);
    EXPECT_EQ(open.Progress, (StarProgress{12, 162}));
    EXPECT_EQ(open.TotalNewQuestStackCount, 2);
    EXPECT_TRUE(open.ProgressInfo.at(1).Unlocked);
    EXPECT_FALSE(open.ProgressInfo.at(2).Unlocked);
    EXPECT_EQ(open.GetRecommendedTalent(0).max, TalentRange::Of(*League("League_Book_1_C"), 0).max);

    const CircuitTileCell locked = CircuitTileCell::GetStarProgress(*League("League_Book_2_A"), progress);
    EXPECT_FALSE(locked.Unlocked);
    EXPECT_EQ(locked.LeagueNameForUnlock, "Small Beginnings");
}

TEST_F(CampaignTest, ModeSelectKeepsANewBookLockedUntilItHasPresentedIt) {
    for (const char* service : {"audio/Sound", "ui/services"}) Instantiate(service);
    WinLeague("League_Book_1_C");
    ModeSelectPVEController::SetUnlockSequence({"Book_2", "", "League_Book_1_C", 1});
    UIManager::Instance()->QueuePush(Campaign::modeSelectName);
    Play(R"(wait exists "text:Hard is open!"
            expect exists Book[1]/lockedGroup
            wait gone Book[1]/lockedGroup
            wait reachable "text:The Night Market"
            expect gone "text:The Harbour")");
    EXPECT_FALSE(InputLock::IsLocked());
}

TEST_F(CampaignTest, AnEventThatOpensDuringASessionStartsAnewAndIsNewUntilItIsSeen) {
    const LeagueData& moon = *League("League_Moon");
    int badge = 0;
    StackCountManager::Instance()->SubscribeToChanged(StackCountType::Stack_LTPVE,
                                                      {&player, [&](int count) { badge = count; }});
    Build(R"({"class": "LimitedTimeLeagueManager"})");
    for (int week = 0; week < 2; ++week) {
        now += moon.GetTimeLeft();
        Play("frames 2");
        EXPECT_EQ(badge, 0);
        now += moon.GetTimeUntilStart();
        Play("frames 2");
        EXPECT_EQ(badge, 1);
        EXPECT_EQ(progress.CountNeverPlayedQuestInLeague(0, &moon), 1);
        WinLeague(moon.ID);
        LimitedTimeLeagueManager::LogLastSeenTime(moon);
        EXPECT_EQ(badge, 0);
    }
}

TEST_F(CampaignTest, StaminaSpendsExtraPointsFirstAndNeverRunsBackwards) {
    using namespace StaminaManager;
    const uint32_t secondsPerPoint = MiscParams::SecondsPerStaminaPVE();
    RestoreFixedStamina(StaminaType::PVE, 3);
    ConsumeStamina(StaminaType::PVE, -7);
    ConsumeStamina(StaminaType::PVE, 13);
    EXPECT_EQ(SecondsUntilFull(StaminaType::PVE), 10 * secondsPerPoint - 1);
    EXPECT_EQ(SecondsUntilFull(StaminaType::PVP), 0u);
    RestoreFixedStamina(StaminaType::PVE, INT_MAX);
    EXPECT_EQ(SecondsUntilFull(StaminaType::PVE), 0u);
}

TEST_F(CampaignTest, AnEventsBackgroundTakesItsColoursHoweverOftenItIsFilled) {
    const Ref<SceneObject> background = Build(R"({"use": "campaign/event-background"})");
    const PVEBackgroundScript::Look look{.primary1 = {0.2f, 0, 0, 1}, .primary2 = {0, 0, 1, 1}};
    for (int time = 0; time < 2; ++time) background->GetComponent<PVEBackgroundScript>()->Populate(*background, look);
    EXPECT_NEAR(background->FindByName("Rays")->GetComponent<Image>()->GetColor().r, 0.866f, 0.01f);
    EXPECT_NEAR(background->FindByName("Floor")->GetComponent<Image>()->GetColor().b, 0.28f, 0.01f);
}

}  // namespace
