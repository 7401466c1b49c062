#include "engine/templates/Fields.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace {

/// Goes straight on to another scene, from one that has nothing to wait for.
class SceneForwarder : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, nextScene);
    }

    void OnFirstFrame() override { SceneFlowManager::Instance()->LoadScene(nextScene, true, false); }

private:
    SceneFlowManager::Scene nextScene = SceneFlowManager::Scene::None;
};
COMPONENT(SceneForwarder);

}  // namespace
