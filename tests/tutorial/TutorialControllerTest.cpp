#include "tutorial/TutorialController.h"

#include "battle/IBattle.h"
#include "engine/input/Things.h"
#include "engine/scene/World.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/save/Saved.h"
#include "support/ProfileTest.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "tutorial/rules/TutorialProgress.h"
#include "tutorial/tables/TutorialDataManager.h"
#include "tutorial/tables/TutorialParams.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct FakeLevel : Component, IBattle {
    int index = 0;
    int GetLevelIndex() const override { return index; }
};

TutorialTargets::Things FindTestTarget(std::string_view) {
    return FindThings("Target");
}

const TutorialTargetKeywords testTargets{{"test_target", FindTestTarget}};

/// A screen with one plate, and lessons about it.
class TutorialControllerTest : public ProfileTest {
protected:
    void Load(std::string_view rows) { TutorialDataManager::Instance().LoadText(rows); }
    static bool IsDone(std::string_view blockId) { return Saved<TutorialProgress>().IsDone(blockId); }

    Ref<SceneObject> services = Build(R"({"use": "ui/services"})");
    Ref<SceneObject> plate = Show(R"({"children": [{"name": "Target", "button": "Here"},
        {"name": "Elsewhere", "button": "There", "at": [0, -200]}]})");
    Ref<TutorialController> lessons =
        Build(R"({"components": ["TutorialController"]})")->GetComponent<TutorialController>();
};

TEST_F(TutorialControllerTest, NothingIsLeftOfALessonHoweverItEnds) {
    Load(R"rows([{"State": "Tap", "Block": "Plate", "PopupType": "Finger", "Text": "Tap!", "TargetObjectName": "Target",
                  "EntryFunctionCall": "PauseTime"}])rows");
    struct Ending {
        const char* name;
        std::function<void()> end;
        bool counts;
    };
    const Ending endings[]{
        {"tap", [&] { Play("tap Target"); }, true},
        {"back key", [&] { Play("key Back"); }, true},
        {"all skipped", [&] { lessons->CompleteAllTutorials(); }, true},
        {"target gone", [&] { plate->SetActive(false); }, false},
        {"controller gone", [&] { Destroy(lessons->GetObject()); }, false},
    };
    for (const auto& [name, end, counts] : endings) {
        SCOPED_TRACE(name);
        Saved<TutorialProgress>() = {};
        plate->SetActive(true);
        ASSERT_TRUE(lessons->StartTutorialBlock("Plate", false));
        ASSERT_TRUE(RunUntil([&] { return lessons->IsRestrictingTaps(); }));
        EXPECT_EQ(World::GetClock().GetTimeScale(), 0);
        ToastController::ShowNews("It waits for the lesson's end.");
        RunFrames(2);
        Play("expect gone Toast");
        end();
        Play("wait exists Toast");
        RunFrames(200);
        EXPECT_EQ(World::GetClock().GetTimeScale(), 1);
        EXPECT_FALSE(InputLock::IsLocked());
        EXPECT_FALSE(Neighbour<ITutorial>().IsAnyTutorialActive());
        EXPECT_EQ(IsDone("Plate"), counts);
    }
}

TEST_F(TutorialControllerTest, NothingIsHeldForALessonThatIsOver) {
    Load(R"rows([{"State": "Go", "Block": "Brief", "TargetObjectName": "Target",
                  "EntryFunctionCall": "AdvanceTutorial(0);PauseTime;LockButtonInput;ShowArrowOnBuff(Target)",
                  "ExitFunctionCall": "LockButtonInput"}])rows");
    ASSERT_TRUE(lessons->StartTutorialBlock("Brief", false));
    RunSeconds(1);
    EXPECT_TRUE(IsDone("Brief"));
    EXPECT_EQ(World::GetClock().GetTimeScale(), 1);
    Play("expect gone Arrows");
    EXPECT_TRUE(FindReach("Elsewhere").point);
}

TEST_F(TutorialControllerTest, AScreenLocksInputOnlyForALessonThatIsDue) {
    Load(R"([{"State": "Tap", "Block": "Plate", "Condition": "[Menu:shop][InventoryAmount:HardCurrency]",
              "PopupType": "Dialog", "Text": "Rich!"}])");
    lessons->OnScreenSettled("shop");
    EXPECT_FALSE(InputLock::IsLocked());
    EXPECT_FALSE(lessons->AnyTutorialStartingSoon("shop"));
    RunSeconds(1);

    Give("HardCurrency", 1);
    EXPECT_TRUE(lessons->AnyTutorialStartingSoon("shop"));
    lessons->OnScreenSettled("home");
    EXPECT_FALSE(InputLock::IsLocked());
    lessons->OnScreenSettled("shop");
    EXPECT_TRUE(InputLock::IsLocked());
    RunSeconds(1);
    EXPECT_FALSE(InputLock::IsLocked());
    EXPECT_TRUE(lessons->IsStateActive("Tap"));
    Play("key Back");
    RunFrames();
    EXPECT_FALSE(lessons->AnyTutorialStartingSoon("shop")) << "It would keep the daily reward away for ever";
}

TEST_F(TutorialControllerTest, AScreenThatClosesIsLookedAtOnceMore) {
    Load(R"([{"State": "Shop", "Block": "Rich", "Condition": "[Menu:battle_hint_popup][InventoryAmount:HardCurrency]",
              "PopupType": "Dialog", "Text": "Rich!"}])");
    UIManager::Instance()->QueuePush("battle_hint_popup", {}, true);
    Play("wait reachable battle_hint_popup/OK \n wait 1");
    Give("HardCurrency", 1);
    Play("tap battle_hint_popup/OK \n wait gone battle_hint_popup \n wait lesson Shop");
}

TEST_F(TutorialControllerTest, AStepWaitsForThePopupThatCoversItsTarget) {
    Load(R"([{"State": "Tap", "Block": "Plate", "PopupType": "Finger", "TargetObjectName": "Target"}])");
    lessons->StartTutorialBlock("Plate", false);
    UIManager::Instance()->QueuePush("battle_hint_popup", {}, true);
    Play("wait exists battle_hint_popup \n wait 8 \n tap battle_hint_popup/OK \n wait lesson Tap \n tap Target");
    EXPECT_TRUE(IsDone("Plate"));
}

TEST_F(TutorialControllerTest, ALevelsLessonComesAgainWithEachTryUnlessLessonsAreSkipped) {
    Load(R"([{"State": "1", "Block": "Earlier", "Condition": "[Menu:battle][PlayerLevel:2]"},
        {"State": "2", "Block": "Now", "Condition": "[Menu:battle][PlayerLevel:3]"},
        {"State": "3", "Block": "Second", "Condition": "[Menu:battle][PlayerLevel:3]"}])");
    account.currentLevel = 3;
    const Ref<FakeLevel> level = screen->AddComponent<FakeLevel>();
    const auto tryLevel = [&](int index) {
        Saved<TutorialProgress>().TutorialsDone = {"Earlier", "Now", "Second"};
        level->index = index;
        lessons->ResetBlockCompletionForRepeat();
        return Saved<TutorialProgress>().TutorialsDone;
    };
    EXPECT_THAT(tryLevel(3), ElementsAre("Earlier", "Second"));
    EXPECT_THAT(tryLevel(2), ElementsAre("Earlier", "Now", "Second"));
    lessons->CompleteAllTutorials();
    EXPECT_THAT(tryLevel(3), ElementsAre("Earlier", "Now", "Second"));
}

TEST_F(TutorialControllerTest, TargetsMayBeWrittenAsCalls) {
    for (const char* name : {"Target", "Target, 3", "test_target", "<test_target>", "<Test_Target(2)>",
                             "Here:<test_target>", "Here: Target"})
        EXPECT_EQ(TutorialTargets({name}).Get().size(), 1u) << name;
    EXPECT_THAT(TutorialTargets({"<test_other>"}).Get(), IsEmpty());
}

TEST_F(TutorialControllerTest, AnArrowStepCanLockTheRestAndHideItsArrows) {
    Load(R"rows([{"State": "Tap", "Block": "Plate", "PopupType": "Arrow", "TargetObjectName": "Target",
                  "DisplayFunctionCall": "LockButtonInput;HideArrows"}])rows");
    lessons->StartTutorialBlock("Plate", false);
    Play("wait lesson Tap \n wait gone Arrows \n expect gone Arrows");
    EXPECT_TRUE(FindReach("Target").point);
    EXPECT_FALSE(FindReach("Elsewhere").point);
    Play("tap Target");
    EXPECT_TRUE(IsDone("Plate"));
    EXPECT_TRUE(FindReach("Elsewhere").point);
}

TEST_F(TutorialControllerTest, TheHandDragsToAPlaceThatTakesTheDrop) {
    Load(R"rows([{"State": "Drag", "Block": "Plate", "PopupType": "Finger", "TargetObjectName": "Target",
                  "EntryFunctionCall": "DragTo(Elsewhere)", "ShouldEndFunctionCall": "IsPlayerNameSet"}])rows");
    GRPlayerData::Current().MultiplayerPlayerName.clear();
    lessons->StartTutorialBlock("Plate", false);
    Play("wait lesson Drag \n wait exists Hand");
    EXPECT_TRUE(FindReach("Target").point);
    EXPECT_TRUE(FindReach("Elsewhere").point);
}

TEST_F(TutorialControllerTest, OnlyAStepThatHasOfferedNotificationsSwitchesThemOn) {
    Load(R"rows([{"State": "Other", "Block": "A", "ShouldSkipFunctionCall": "CancelNotificationTutorial(iOS)",
                  "ExitFunctionCall": "EnableNotifications"},
                 {"State": "Ours", "ShouldSkipFunctionCall": "CancelNotificationTutorial(Android)",
                  "PopupType": "Finger", "TargetObjectName": "Target", "ExitFunctionCall": "EnableNotifications"}])rows");
    bool& isEnabled = account.Settings.LocalNotificationsEnabled;
    isEnabled = false;
    lessons->StartTutorialBlock("A", false);
    Play("wait lesson Ours");
    EXPECT_FALSE(isEnabled);
    Play("tap Target");
    EXPECT_TRUE(isEnabled);
}

TEST_F(TutorialControllerTest, AllLessonsCanComeAgain) {
    Load(R"([{"State": "1", "Block": "A"}, {"State": "2", "Block": "B"}])");
    lessons->CompleteAllTutorials();
    EXPECT_FALSE(lessons->AreLessonsLeft());
    lessons->ResetAllTutorials();
    EXPECT_FALSE(IsDone("A") || IsDone("B"));
}

TEST_F(TutorialControllerTest, AnArrowComesBackUntilItWasFollowedAndCoversNoPopup) {
    Load(R"([{"State": "Look", "Block": "Arrow", "SI": true, "Condition": "[Menu:battle_hint_popup]",
              "TargetObjectName": "battle_hint_popup/OK"}])");
    UIManager::Instance()->QueuePush("battle_hint_popup", {}, true);
    Play("wait exists Arrows");
    UIManager::Instance()->QueuePush("frontend_currency_tip", {}, true);
    Play(R"(wait exists frontend_currency_tip
        wait gone Arrows
        tap frontend_currency_tip/buttonClose
        wait gone frontend_currency_tip
        wait exists Arrows)");
    EXPECT_FALSE(IsDone("Arrow"));
    Play("tap battle_hint_popup/OK \n wait gone Arrows");
    EXPECT_TRUE(IsDone("Arrow"));
}

TEST_F(TutorialControllerTest, TheFirstTimeExperienceIsOverWithItsLastLesson) {
    Load(R"([{"State": "1", "Block": "A", "isFTUE": true, "QuestID": "Q_Book_1_A_002"},
        {"State": "2", "Block": "B", "isFTUE": true, "QuestID": "Q_Book_1_A_002"},
        {"State": "3", "Block": "C", "isFTUE": true, "QuestID": "Q_Book_1_A_003"},
        {"State": "4", "Block": "Tip"}, {"State": "5", "Block": "D", "isFTUE": true}])");
    EXPECT_FALSE(lessons->IsFTUEComplete());
    const auto getId = [](const QuestData* quest) { return quest ? quest->ID : ""; };
    const std::tuple<const char*, const char*, const char*, const char*> cases[]{
        {"B", "", "Q_Book_1_A_002", "Q_Book_1_A_003"},
        {"C", "Q_Book_1_A_002", "Q_Book_1_A_003", ""},
        {"D", "Q_Book_1_A_003", "", "Q_Book_1_A_001"},
    };
    for (const auto& [block, previous, current, next] : cases) {
        const FTUEManager::Quests quests =
            FTUEManager::GetQuests(TutorialDataManager::Instance().GetDefaultBlock(block));
        EXPECT_EQ(getId(quests.previous), previous) << block;
        EXPECT_EQ(getId(quests.current), current) << block;
        EXPECT_EQ(getId(quests.next), next) << block;
    }
    lessons->GetRunner().CompleteBlock("A");
    EXPECT_EQ(FTUEManager(lessons->GetRunner()).GetFirstIncompleteBlock()->ID, "B");
    lessons->CompleteAllTutorials(true);
    EXPECT_TRUE(lessons->IsFTUEComplete());
    EXPECT_TRUE(lessons->AreLessonsLeft()) << "The tip is none of them";

    TutorialParamsDataManager::Instance().LoadText(R"([{"id": "LastFTUEQuest", "v": "Q_Book_1_A_003"}])");
    EXPECT_FALSE(lessons->IsAllTutorialComplete());
    Campaign::Progress().AddQuestToCompList(0, QuestDataManager::GetDataWithDifficulty("Q_Book_1_A_003", 0), 1);
    EXPECT_TRUE(lessons->IsAllTutorialComplete());
}

// While a first-time lesson is open, the game saves nothing.
TEST_F(TutorialControllerTest, TheDemoGameHasNoFirstTimeLessonsAndNoUnknownNames) {
    Tables::Load(TutorialDataManager::Instance(), ContentFolder::Demo());
    EXPECT_THAT(TutorialDataManager::Instance().GetFTUEBlockIds(), IsEmpty());
    for (const TutorialState* state : TutorialDataManager::Instance().GetDatabase())
        EXPECT_THAT(TutorialFunctions::FindUnknownNames(*state), IsEmpty()) << state->ID;
}

}  // namespace
