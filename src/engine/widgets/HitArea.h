#pragma once

#include "engine/canvas/Graphic.h"

/// Takes the touches of a widget without drawing anything, so that its looks are free to move. However small its
/// rectangle, it is big enough for a thumb.
class HitArea : public Graphic {
public:
    static constexpr float leastSize = 56;

    bool IsHitAt(Vec2 localPoint) const override;

protected:
    void BuildMesh(CanvasMesh&) override {}
};
