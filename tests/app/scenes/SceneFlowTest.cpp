#include "app/scenes/GotoFrontEnd.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Scenes.h"
#include "engine/storage/Preferences.h"
#include "engine/templates/Templates.h"
#include "frontend/loading/LoadingScreenController.h"
#include "frontend/loading/SlideShowController.h"
#include "profile/PlayerInfoScript.h"
#include "resources/loading/QelResourceManager.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "support/LaunchTest.h"
#include "support/LogCapture.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/scenes/QelSceneManager.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ScreenNeighbours.h"

namespace {

using Scene = SceneFlowManager::Scene;

/// Begins in the front end.
class SceneFlowTest : public LaunchTest {
protected:
    SceneFlowTest() {
        Launch();
        AwaitArrival();
        flow = SceneFlowManager::Instance();
    }

    void EnterBattle() {
        flow->LoadBattleScene(true, false);
        ASSERT_TRUE(RunUntil([this] { return flow->IsCurrentSceneLoaded(); }));
    }

    Ref<SceneFlowManager> flow;
};

struct LateHome : Component, IHomeScreen {
    bool IsPopulated() const override { return false; }
};
COMPONENT(LateHome);

TEST_F(SceneFlowTest, TheTargetIsCurrentAtOnceAndAHeldSceneWaits) {
    const auto operation = flow->LoadBattleScene(true, true);
    operation->allowSceneActivation = false;
    RunSeconds(1);
    EXPECT_TRUE(SceneFlowManager::InBattleScene());
    EXPECT_EQ(flow->GetPreviousScene(), Scene::FrontEnd);
    EXPECT_EQ(Scenes::GetCurrentName(), "FrontEndScene");
    EXPECT_FALSE(flow->IsCurrentSceneLoaded() || operation->isDone);

    operation->allowSceneActivation = true;
    RunFrames(3);
    EXPECT_TRUE(flow->IsCurrentSceneLoaded() && operation->isDone);
}

TEST_F(SceneFlowTest, ALoadByNameIsFollowedAndAMissingSceneChangesNothing) {
    QelSceneManager::Instance()->LoadLevel("BattleScene");
    RunFrames(2);
    EXPECT_TRUE(SceneFlowManager::InBattleScene());

    const LogCapture log;
    std::optional<Outcome> outcome;
    QelSceneManager::Instance()->LoadLevel("Nowhere", Completion([&](Outcome how) { outcome = how; }));
    RunFrames(2);
    EXPECT_EQ(outcome, Outcome::Failed);
    EXPECT_EQ(QelSceneManager::Instance()->currentLevelName, "BattleScene");
}

TEST_F(SceneFlowTest, TheLoadingScreenCoversABattleUntilThatIsReady) {
    QelResourceManager::Instance()->forceLoadODBSS = true;
    GameStateData::Current().PlayerWrestlers[2] = GRResourceData::Current().GetWrestlers().front();
    flow->LoadBattleScene(false, false);
    RunSeconds(3);
    EXPECT_TRUE(LoadingScreenController::Instance()->ReadyToMoveForward);
    EXPECT_TRUE(SlideShowController::Instance()->IsNowShowing());

    LoadingScreenController::HideWaitIndicator();
    RunSeconds(0.5);
    EXPECT_FALSE(LoadingScreenController::Instance());
    EXPECT_FALSE(SlideShowController::Instance()->IsNowShowing());
}

TEST_F(SceneFlowTest, ABattleThatNeverGotReadyDoesNotHarmTheNextLoadingScreen) {
    flow->LoadBattleScene(false, false);
    RunSeconds(1);
    flow->LoadFrontEndScene();
    AwaitFrontEnd();
    EXPECT_FALSE(Neighbour<IWaitIndicator>().IsShown());
}

Routine FailAfter(double seconds) {
    co_await Seconds(seconds);
    Throw("The package is lost");
}

TEST_F(SceneFlowTest, APackageHoldsTheScreenUntilItsFirstLoadHasEndedHoweverItDid) {
    const LogCapture log;
    flow->LoadFrontEndScene();
    RunFrames(2);
    LoadingScreenController::Instance()->Preload("Map", FailAfter(2));
    LoadingScreenController::Instance()->Preload("Map", FailAfter(60));
    RunSeconds(1.5);
    EXPECT_EQ(LoadingScreenController::Instance()->GetUndone(), "\nMap");
    AwaitFrontEnd();
}

TEST_F(SceneFlowTest, AnInterstitialComesOnlyOnTheWayBackFromABattle) {
    const auto countShown = [] { return GRPlayerData::Current().Adverts.GetAdvertCountsLifetime("Interstitial"); };
    GameSegmentationManager::Instance().SetFeatureGates({"gate_interstitial_ads"}, true);
    Preferences::SetInt("AdsConsent", 1);
    Play("server give Level 50 \n wait answered");
    flow->LoadFrontEndScene();
    AwaitFrontEnd();
    EXPECT_EQ(countShown(), 0);

    EnterBattle();
    flow->LoadFrontEndScene();
    Play("tap Trailer/Leave");
    AwaitFrontEnd();
    EXPECT_EQ(countShown(), 1);
}

TEST_F(SceneFlowTest, AReturnWaitsBehindTheLoadingScreenForTheHomeScreenButNotForEver) {
    const LogCapture log;
    World::GetPersistentParent().AddComponent<LateHome>();
    EnterBattle();
    Instantiate("frontend/screen-fade");
    GotoFrontEnd::To(ReturnLocation::Pvp);
    GotoFrontEnd::To(ReturnLocation::Pvp);
    RunSeconds(2);
    EXPECT_TRUE(LoadingScreenController::Instance());
    AwaitFrontEnd();
    EXPECT_FALSE(FindFirst<GotoFrontEnd>() || InputLock::IsLocked());
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

}  // namespace
