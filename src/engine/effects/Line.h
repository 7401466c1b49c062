#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Sprite.h"
#include "engine/effects/Ribbon.h"

/// A ribbon through points that its owner sets, as often as every frame: a rope, a bolt, a path on a map.
class Line : public Graphic {
public:
    Line() { SetRaycastTarget(false); }
    void Describe(Fields& f) override;

    /// In the object's own space.
    void SetPoints(std::span<const Vec2> value);

protected:
    void BuildMesh(CanvasMesh& mesh) override;

private:
    SpritePtr sprite;
    std::vector<Vec2> points;
    float width = 8;

    std::vector<RibbonPoint> ribbon;
};
