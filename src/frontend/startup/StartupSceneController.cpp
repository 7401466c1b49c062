#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"
#include "frontend/settings/FrameRateSetting.h"
#include "resources/audio/QelMusicController.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace {

/// Runs the start-up scene: applies the device's settings, makes the managers of a session and goes on to connect.
class StartupSceneController : public Component {
public:
    void OnFirstFrame() override {
        FrameRateSetting::Apply();
        QelMusicController::UpdateMusicStatus();
        Instantiate("singletons/session-services", World::GetPersistentParent());
        SceneFlowManager::Instance()->LoadScene(SceneFlowManager::Scene::Connect, true, false);
    }
};
COMPONENT(StartupSceneController);

}  // namespace
