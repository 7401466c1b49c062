#pragma once

#include "engine/canvas/RawImage.h"

class Camera;

/// Shows what a camera sees in a rectangle of a canvas, with smooth edges and as sharp as the display. The camera
/// draws only while the view is enabled, and its screen points are those of the rectangle.
class CameraView : public RawImage {
public:
    void Describe(Fields& f) override;

    Ref<Camera> GetCamera() const { return camera; }
    void SetCamera(Ref<Camera> value);
    /// Makes this view less sharp: a share of the display's pixels each way.
    void SetResolution(float share) { resolution = share; }

    void OnEnable() override;
    void OnDisable() override;
    void OnRectChanged() override;
    void OnLateFrame() override { FitCamera(); }

private:
    void FitCamera();

    Ref<Camera> camera;
    int samples = 4;

    float resolution = 1;
};
