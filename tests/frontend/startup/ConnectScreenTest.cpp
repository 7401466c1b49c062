#include "core/params/MiscParams.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Scenes.h"
#include "net/scenes/SceneFlowManager.h"
#include "net/session/SessionManager.h"
#include "services/platform/IAgeGate.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "support/LaunchTest.h"
#include "support/LogCapture.h"

namespace {

using testing::ElementsAre;
using Scene = SceneFlowManager::Scene;

struct SceneDiary : Component {
    void OnSceneLoaded() override { names.push_back(Scenes::GetCurrentName()); }
    std::vector<std::string> names;
};
COMPONENT(SceneDiary);

struct FakeAgeGate : Component, IAgeGate {
    bool PlayerAgeStatusSetYet() const override { return age.has_value(); }
    void ShowAgeGatePopup(bool) override { ++popups; }
    void MarkPlayerByAge(int value) override { age = value; }

    std::optional<int> age;
    int popups = 0;
};
COMPONENT(FakeAgeGate);

class ConnectScreenTest : public LaunchTest {
protected:
    static Ref<FakeAgeGate> LaunchWithAgeGate() {
        GameSegmentationManager::Instance().SetFeatureGates({"age_gate"}, true);
        Launch();
        return World::GetPersistentParent().AddComponent<FakeAgeGate>();
    }
};

TEST_F(ConnectScreenTest, OnlyANewPlayerIsTakenIntoTheFirstBattle) {
    const auto diary = World::GetPersistentParent().AddComponent<SceneDiary>();
    Launch();
    AwaitArrival();
    EXPECT_THAT(std::exchange(diary->names, {}),
                ElementsAre("StartScene", "AssetLoaderScene", "StartUpScene", "ConnectScene", "BattleScene",
                            "LoadingScene", "FrontEndScene"));
    Reload();
    AwaitArrival();
    EXPECT_THAT(diary->names, ElementsAre("AppReloadScene", "AssetLoaderScene", "StartUpScene", "ConnectScene",
                                          "LoadingScene", "FrontEndScene"));
}

TEST_F(ConnectScreenTest, TheTitleShowsThePlayersIdAndGoesWithTheStartUp) {
    Launch();
    ASSERT_TRUE(RunUntil(SessionManager::IsReady));
    Play("expect text Title/IDAndVersionText contains \"ID: " + SessionManager::PlayerID() + "\"");
    AwaitArrival();
    Play("expect gone Title");
}

TEST_F(ConnectScreenTest, TheAgePopupIsWaitedForWithoutALimit) {
    const Ref<FakeAgeGate> gate = LaunchWithAgeGate();
    RunSeconds(20);
    EXPECT_EQ(gate->popups, 1);
    EXPECT_EQ(SceneFlowManager::GetCurrentScene(), Scene::Connect);
    gate->age = 30;
    AwaitArrival();
}

TEST_F(ConnectScreenTest, WithoutAnAgeLimitTheDefaultAgeDecidesAndNoPopupFollows) {
    const LogCapture log;
    const Ref<FakeAgeGate> gate = LaunchWithAgeGate();
    const auto hasDecided = [gate] {
        GameSegmentationManager::Instance().AgeGate = GameSegmentationManager::uninitializedAgeGate;
        return gate->age.has_value();
    };
    ASSERT_TRUE(RunUntil(hasDecided, 20));
    EXPECT_EQ(gate->age, MiscParams::AgeGateTimeoutDefaultAge());
    GameSegmentationManager::Instance().AgeGate = 13;
    AwaitArrival();
    EXPECT_EQ(gate->popups, 0);
}

}  // namespace
