#pragma once

#include "engine/canvas/CanvasMesh.h"

#include <span>

class Sprite;

struct RibbonPoint {
    Vec2 position{0};
    float width = 0;
    Color color;
};

/// Adds a band through the points. The middle column of `sprite` is laid across it, sharp up to the width `widest`;
/// without a sprite the band is plain.
void AddRibbon(CanvasMesh& mesh, std::span<const RibbonPoint> points, const Sprite* sprite, float widest);
