/*
 * Counts frames and switches the camera on only for those in which it is to draw.
 */
#include "battle/scene/set/CameraBlits.h"

#include "engine/rendering/Camera.h"
#include "engine/templates/Fields.h"

COMPONENT(CameraBlits);

void CameraBlits::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, everyNframe);
}

void CameraBlits::OnLateFrame() {
    Camera& camera = *GetComponent<Camera>();
    // With 20, the twentieth frame after a drawing is due. A changed texture is due at once,
    // whatever the count.
    const bool isDue = ++framesSinceDrawn >= everyNframe || drawn.lock() != camera.target;
    camera.SetEnabled(isDue);
    if (!isDue) return;
    framesSinceDrawn = 0;
    drawn = camera.target;
}
