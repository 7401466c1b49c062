/*
 * Runs the client from launch to the front end and checks what a player meets on the way: the
 * order of scenes, the title and the question of age. Each test launches, waits for a state or an
 * arrival, and acts in between through short play scripts. What is kept in Preferences carries
 * over a reload, so the tests of age clear it before they launch.
 */
#include "app/session/SessionManager.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Scenes.h"
#include "engine/storage/Preferences.h"
#include "services/platform/IAgeGate.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "support/LaunchTest.h"
#include "support/LogCapture.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace {

using testing::ElementsAre;
using Scene = SceneFlowManager::Scene;

// Sits on the persistent parent, so it outlives the scenes whose names it collects.
struct SceneDiary : Component {
    void OnSceneLoaded() override { names.push_back(Scenes::GetCurrentName()); }
    std::vector<std::string> names;
};
COMPONENT(SceneDiary);

class ConnectScreenTest : public LaunchTest {
protected:
    static void LaunchWithoutAge() {
        Preferences::DeleteAll();
        Launch();
    }
};

TEST_F(ConnectScreenTest, OnlyANewPlayerIsTakenIntoTheFirstBattle) {
    const auto diary = World::GetPersistentParent().AddComponent<SceneDiary>();
    Launch();
    AwaitArrival();
    // The exchange empties the diary, so the second list holds only what comes after the reload.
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

TEST_F(ConnectScreenTest, ANewPlayerIsAskedForHisAgeUntilHeAnswers) {
    LaunchWithoutAge();
    RunSeconds(20);
    // The back key must not close the question or let the start go on without an answer.
    Play("key Back \n wait 1 \n expect exists frontEnd_ageGate");
    EXPECT_EQ(SceneFlowManager::GetCurrentScene(), Scene::Connect);
    Play("say-age 12");
    AwaitArrival();
    EXPECT_TRUE(Neighbour<IAgeGate>().IsPlayerUnderage());
    // Nobody answers this time: the second arrival shows that the age given before was kept.
    Reload();
    AwaitArrival();
}

TEST_F(ConnectScreenTest, WithoutAnAgeLimitNobodyIsAsked) {
    const LogCapture log;
    LaunchWithoutAge();
    // The limit is taken away again at each poll, so a value that comes in during the launch
    // cannot stand. The stored key tells that the decision has been made.
    const auto hasDecided = [] {
        GameSegmentationManager::Instance().AgeGate = GameSegmentationManager::uninitializedAgeGate;
        return Preferences::HasKey("UnderagePlayer");
    };
    ASSERT_TRUE(RunUntil(hasDecided, 30));
    EXPECT_TRUE(Neighbour<IAgeGate>().IsPlayerUnderage()) << "whoever is not known is protected";
    AwaitArrival();
}

}  // namespace
