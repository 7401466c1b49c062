#pragma once

#include "engine/scene/Component.h"

class CameraView;

/// Makes the camera of its object draw fewer pixels, which are shown scaled up: in the camera's view, or for a
/// camera of the screen in a view of its own behind all overlays.
class CameraResolution : public Component {
public:
    /// A share of the display's pixels each way.
    float quality = 0.1f;

    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnRemove() override { Destroy(ownCanvas); }

private:
    Ref<CameraView> view;
    Ref<SceneObject> ownCanvas;
};
