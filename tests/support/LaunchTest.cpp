#include "support/LaunchTest.h"

#include "app/session/SessionManager.h"
#include "core/language/Language.h"
#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/scene/Scenes.h"
#include "engine/storage/Preferences.h"
#include "frontend/loading/LoadingScreenController.h"
#include "ui/framework/scenes/QelSceneManager.h"
#include "ui/framework/scenes/SceneFlowManager.h"

LaunchTest::LaunchTest() : scenesRoot(Assets::AddRoot(scenes.GetPath())) {
    for (const char* file : {"FrontEndScene.json", "BattleScene.json"})
        EXPECT_TRUE(WriteFileAtomically(scenes / "templates/scenes" / file, R"({"use": "ui/services"})"));
    Language::SwitchLanguage(LanguageCode::EN);
    Preferences::SetInt("UnderagePlayer", 0);
}

void LaunchTest::Launch() {
    QelSceneManager::Instance()->LoadLevel("StartScene");
}

void LaunchTest::AwaitArrival() {
    if (!RunUntil([] { return SceneFlowManager::InFrontEnd() || Scenes::GetCurrentName() == "BattleScene"; }))
        Throw("The start-up has not ended");
    if (SceneFlowManager::InBattleScene()) SceneFlowManager::Instance()->LoadFrontEndScene();
    AwaitFrontEnd();
}

void LaunchTest::AwaitFrontEnd() {
    const auto stands = [] {
        return SceneFlowManager::InFrontEnd() && SceneFlowManager::Instance()->IsCurrentSceneLoaded() &&
               !LoadingScreenController::Instance();
    };
    if (!RunUntil(stands)) Throw("The front end has not come");
}

void LaunchTest::Reload() {
    const Ref<SessionManager> old = SessionManager::Instance();
    SceneFlowManager::ReloadGame();
    if (!RunUntil([old] { return !old && SessionManager::Instance(); })) Throw("No new session has begun");
}
