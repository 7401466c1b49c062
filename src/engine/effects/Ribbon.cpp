/*
 * Turns a line of points into a flat band of quads, one for each pair of neighbouring points. Both
 * quads at a shared point compute the same reach from the whole line, so their edges meet without
 * a gap. Fewer than two points add nothing.
 */
#include "engine/effects/Ribbon.h"

#include "engine/canvas/Sprite.h"

namespace {

/// In a sharp bend the band grows no wider than this many times its width.
constexpr float longestCorner = 2;

Vec2 GetDirection(Vec2 way) {
    const float length = glm::length(way);
    // Coinciding points give zero instead of a division by zero.
    return length > 0 ? way / length : Vec2(0);
}

/// From a point of the middle line to the band's left edge.
Vec2 GetReach(std::span<const RibbonPoint> points, size_t index) {
    // Half the width is stretched by the bend, as in a mitred corner. At a right angle
    // `straightness` is 0.71, so the reach is 0.71 of the width instead of 0.5. At either end `in`
    // or `out` is zero and the other one decides alone.
    const RibbonPoint& point = points[index];
    const Vec2 in = GetDirection(point.position - points[index == 0 ? 0 : index - 1].position);
    const Vec2 out = GetDirection(points[std::min(index + 1, points.size() - 1)].position - point.position);
    const Vec2 along = GetDirection(in + out);
    const float straightness = std::max({glm::dot(along, in), glm::dot(along, out), 1 / longestCorner});
    return Vec2(-along.y, along.x) * point.width / (2 * straightness);
}

}  // namespace

void AddRibbon(CanvasMesh& mesh, std::span<const RibbonPoint> points, const Sprite* sprite, float widest) {
    const TexturePatch patch =
        sprite ? sprite->GetPatch(sprite->GetSize() * (widest / sprite->GetSize().y)) : Sprite::GetWhitePatch();
    const Vec2 rightUv = patch.GetUv({0.5f, 0});
    const Vec2 leftUv = patch.GetUv({0.5f, 1});
    for (size_t i = 1; i < points.size(); ++i) {
        const RibbonPoint& from = points[i - 1];
        const RibbonPoint& to = points[i];
        const Vec2 fromReach = GetReach(points, i - 1);
        const Vec2 toReach = GetReach(points, i);
        mesh.Add(CanvasQuad{{CanvasVertex{from.position - fromReach, rightUv, from.color},
                             CanvasVertex{from.position + fromReach, leftUv, from.color},
                             CanvasVertex{to.position + toReach, leftUv, to.color},
                             CanvasVertex{to.position - toReach, rightUv, to.color}},
                            patch.texture});
    }
}
