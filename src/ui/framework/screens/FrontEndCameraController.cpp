/*
 * Sets orthographicSize, which is half the visible height, to half the display's unit height every
 * late frame: 10 units give 5.
 */
#include "ui/framework/screens/FrontEndCameraController.h"

#include "engine/graphics/Display.h"
#include "engine/rendering/Camera.h"

COMPONENT(FrontEndCameraController);

Ref<Camera> FrontEndCameraController::GetFrontEndUICam() const {
    return GetComponent<Camera>();
}

void FrontEndCameraController::OnLateFrame() {
    if (const Ref<Camera> camera = GetFrontEndUICam()) camera->orthographicSize = Display::GetUnitSize().y / 2;
}
