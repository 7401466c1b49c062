#pragma once

#include "core/Singleton.h"

class Camera;

/// Marks the camera on its object as the one that draws the screens. Without one, they are drawn over everything.
class FrontEndCameraController : public Singleton<FrontEndCameraController> {
public:
    Ref<Camera> GetFrontEndUICam() const;

    /// Keeps an orthographic camera as high as the screen.
    void OnLateFrame() override;
};
