#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Math.h"

/// A point of a clay surface, in the order in which the shaders read it.
struct ClayVertex {
    /// The value of `ink` and `line` where none is near.
    static constexpr float noLine = 20;

    Vec3 position{0};
    /// How much it trails behind the head.
    float soft = 0;
    Vec3 normal{0, 1, 0};
    /// How deep it lies in a fold, from 0 to 1. There the hull steps back.
    float fold = 0;
    /// The normal of the simple form, on which the light falls.
    Vec3 calmNormal{0, 1, 0};
    /// How much other parts darken it, from 0 to 1.
    float shade = 0;
    /// The distance to the nearest part on top; a line is drawn around it.
    float ink = noLine;
    /// Zero on a line inside the part: between two fingers, or at the edge of paint.
    float line = noLine;
    float lineWidth = 0;
    /// 1 where the paint's colour shows as soon as `line` is negative.
    float paintable = 0;
    Vec2 printPlace{0};
    float printStrength = 0;
    /// 1 for the face, 0 for the chest.
    float isFace = 0;
    Vec3 light{1};
    /// 1 for cloth, which comes to rest on the floor.
    float isCloth = 0;
    Vec3 dark{0};
    /// Four bones and their shares.
    Vec4 bones{0};
    Vec4 weights{1, 0, 0, 0};
};

/// Triangles of clay, counter-clockwise from outside: a single part or a whole figure.
struct ClayMesh {
    void AddQuad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) { indices.insert(indices.end(), {a, b, c, a, c, d}); }

    std::vector<ClayVertex> vertices;
    std::vector<uint32_t> indices;
};
