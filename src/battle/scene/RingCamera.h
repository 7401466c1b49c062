#pragma once

#include "engine/animation/Curve.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

class Camera;

/// Leads the camera on its object: a little above the ropes, with the ring always as wide as the picture.
/// It steps back for lifts and shakes under blows.
class RingCamera : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnLateFrame() override;

    void Shake() { sinceShake = 0; }
    void StepBack() { sinceStepBack = 0; }

private:
    static constexpr float longAgo = 100;

    void Place();

    Ref<Camera> camera;
    Vec3 place{0};
    Vec3 target{0};
    /// From side to side, in degrees.
    float widthOfView = 30;
    /// Over the seconds since they began: how far the picture swings, and how far the camera is back.
    Curve shake;
    Curve stepBack;

    float sinceShake = longAgo;
    float sinceStepBack = longAgo;
};
