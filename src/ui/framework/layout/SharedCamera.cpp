#include "engine/rendering/Camera.h"
#include "engine/templates/Fields.h"
#include "ui/framework/screens/FrontEndCameraController.h"

namespace {

/// Points a field of a component around it at the camera that draws the screens, which no template can name.
class SharedCamera : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, field);
    }

    void OnCreate() override {
        const Ref<FrontEndCameraController> holder = FrontEndCameraController::Instance();
        const Ref<Camera> camera = holder ? holder->GetFrontEndUICam() : nullptr;
        for (Ref<SceneObject> around = GetObject().GetParent(); camera && around; around = around->GetParent()) {
            const FieldPlace link = FindField(*around, field);
            if (link && link.type->Link(link.address, camera->GetObject())) return;
        }
    }

private:
    std::string field;
};
COMPONENT(SharedCamera);

}  // namespace
