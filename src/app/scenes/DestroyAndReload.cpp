#include "core/tables/Tables.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "net/api/YKMultiplayer.h"
#include "profile/PlayerInfoScript.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace {

/// Runs the reload scene: destroys all that outlives scenes, with the session and the bundles among it, empties the
/// tables and starts over at the asset loader. The language and the server's clock stay as they are.
class DestroyAndReload : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, sparedNames);
    }

    void OnFirstFrame() override {
        PlayerInfoScript::FlushSave();
        YKMultiplayer::Instance()->FlushRequests();
        DestroyPersistentObjects();
        Tables::UnloadAll();
        GameSegmentationManager::Instance().ResetIsReady();
        InputLock::ForceUnlock();
        SceneFlowManager::ClearDeepLinkLocation();
        SceneFlowManager::Instance()->LoadScene(SceneFlowManager::Scene::AssetLoader, true, false);
    }

private:
    // A manager that goes may still call on a singleton, and so make a new one.
    void DestroyPersistentObjects() const {
        const auto isDoomed = [this](Ref<SceneObject> object) {
            return std::ranges::find(sparedNames, object->GetName()) == sparedNames.end();
        };
        while (true) {
            const auto objects = World::GetPersistentParent().CopyChildren();
            const auto doomed = std::ranges::find_if(objects, isDoomed);
            if (doomed == objects.end()) return;
            Destroy(*doomed);
        }
    }

    std::vector<std::string> sparedNames;
};
COMPONENT(DestroyAndReload);

}  // namespace
