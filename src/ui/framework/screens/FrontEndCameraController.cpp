#include "ui/framework/screens/FrontEndCameraController.h"

#include "engine/rendering/Camera.h"

COMPONENT(FrontEndCameraController);

Ref<Camera> FrontEndCameraController::GetFrontEndUICam() const {
    return GetComponent<Camera>();
}
