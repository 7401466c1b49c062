#include "battle/fight/scene/set/CameraBlits.h"

#include "engine/rendering/Camera.h"
#include "engine/templates/Fields.h"

COMPONENT(CameraBlits);

void CameraBlits::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(f, everyNframe);
}

void CameraBlits::OnLateFrame() {
    Camera& camera = *GetComponent<Camera>();
    framesSinceDrawn = std::min(framesSinceDrawn + 1, everyNframe);
    camera.SetEnabled(framesSinceDrawn >= everyNframe || drawn.lock() != camera.target);
}

void CameraBlits::Draw(const DrawContext&) {
    framesSinceDrawn = 0;
    drawn = GetComponent<Camera>()->target;
}
