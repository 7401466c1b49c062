/*
 * A camera is tied to the view that shows it, and that view is told each frame what share of the
 * pixels to draw. The first frame looks for an existing view of this camera and builds one only if
 * there is none.
 */
#include "resources/quality/CameraResolution.h"

#include "engine/rendering/Camera.h"
#include "engine/rendering/CameraView.h"
#include "engine/scene/LiveComponents.h"
#include "engine/templates/Fields.h"

COMPONENT(CameraResolution);

void CameraResolution::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, quality);
}

void CameraResolution::OnFirstFrame() {
    const Ref<Camera> camera = GetComponent<Camera>();
    if (!camera) return;
    for (const Ref<CameraView> present : FindAll<CameraView>()) {
        if (present->GetCamera() == camera) view = present;
    }
    // `ownCanvas` stays empty here, so OnRemove does not destroy a view that belongs to others.
    if (view) return;
    ownCanvas = Instantiate("ui/scaled-view");
    view = ownCanvas->GetComponentInChildren<CameraView>();
    view->SetCamera(camera);
}

// Sent every frame, so a `quality` set after the component was added still takes effect. At 0.5 a
// quarter of the pixels is drawn.
void CameraResolution::OnFrame() {
    if (view) view->SetResolution(quality);
}
