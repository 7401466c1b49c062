#include "core/gates/FeatureGateData.h"
#include "core/language/Language.h"
#include "profile/PlayerLoader.h"
#include "support/OnlineTest.h"
#include "support/ProfileTest.h"
#include "tutorial/TutorialController.h"
#include "tutorial/tables/TutorialDataManager.h"

namespace {

/// A new player in the first-time experience, with the real server.
class FTUEEndTest : WantedDemoTables, public OnlineTest {
protected:
    FTUEEndTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        TutorialDataManager::Instance().LoadText(R"([
            {"State": "1", "Block": "A", "isFTUE": true, "PopupType": "Dialog", "Text": "One!"},
            {"State": "2", "Block": "B", "isFTUE": true, "PopupType": "Dialog", "Text": "Two!"},
            {"State": "3", "Block": "Later"}])");
        LogIn();
        const RoutineHandle loading = World::StartRoutine(loader.Run());
        EXPECT_TRUE(RunUntil([&] { return !loading.IsActive(); }));
        lessons->StartTutorialBlock("A", false);
        EXPECT_TRUE(RunUntil([&] { return lessons->IsRestrictingTaps(); }));
        RunFrames(2);
    }

    Ref<SceneObject> services = Build(R"({"use": "ui/services"})");
    Ref<SceneObject> managers = Build(ProfileTest::managers);
    PlayerLoader loader;
    Ref<TutorialController> lessons =
        Build(R"({"components": ["TutorialController"]})")->GetComponent<TutorialController>();
};

// A refused request is repeated after the next lesson.
TEST_F(FTUEEndTest, ItsLastLessonAsksForTheClosingAmounts) {
    const auto isEndTold = [] { return GRPlayerData::Current().Trackers.IsExperienced("TutorialEndMessage"); };
    lessons->GetRunner().FinishTutorial();
    RunFrames(5);
    EXPECT_FALSE(isEndTold());
    Play("server refuse -3 at reset_user");
    lessons->GetRunner().CompleteBlock("B");
    Play("tap buttonOK");
    EXPECT_TRUE(lessons->IsFTUEComplete());
    EXPECT_FALSE(isEndTold());
    lessons->GetRunner().CompleteBlock("Later");
    EXPECT_TRUE(RunUntil(isEndTold));
    Play("wait saved");

    const Ref<SceneObject> poster = services->FindByName("Poster");
    EXPECT_TRUE(RunUntil([&] { return poster->IsActiveSelf(); })) << "The picture of the end is shown";
    Play("tap 320 500");
    EXPECT_FALSE(poster->IsActiveSelf());
}

TEST_F(FTUEEndTest, AConfirmedSkipEndsItUnlessTheServerRefuses) {
    Play("expect exists Balloon \n expect gone Balloon/Leave");
    Play("key Back \n wait 1 \n expect gone \"text:Skip the lessons?\"");
    EXPECT_TRUE(lessons->IsStateActive("1")) << "The gate is off";

    FeatureGateDataManager::Instance().LoadText(R"([{"id": "tutorial_skip", "a": true}])");
    Play("key Back \n server refuse -3 at reset_user \n tap buttonYes \n tap buttonOK");
    EXPECT_FALSE(lessons->IsFTUEComplete());
    EXPECT_TRUE(lessons->IsStateActive("1"));

    Play("wait 0.5 \n key Back \n tap buttonYes");
    EXPECT_TRUE(RunUntil([&] { return lessons->IsFTUEComplete(); }));
    RunFrames(2);
    EXPECT_FALSE(lessons->IsAnyTutorialActive());
    EXPECT_FALSE(InputLock::IsLocked());
    EXPECT_TRUE(GRPlayerData::Current().Trackers.IsExperienced("TutorialEndMessage"));
    Play("wait saved");
}

}  // namespace
