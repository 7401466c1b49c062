/*
 * Gathers the quads of one graphic; the rectangle and corner forms of `Add` both end in the one
 * that takes a quad, which alone keeps the bounds.
 */
#include "engine/canvas/CanvasMesh.h"

#include "engine/graphics/Texture.h"

// A bottom-up texture gets a negative height, so its lower left corner comes out as 0,1 + (1,-1) *
// (0,1) = 0,0, where other textures give 0,1.
TexturePatch TexturePatch::Whole(Texture& texture) {
    return {&texture, texture.IsBottomUp() ? Rect{{0, 1}, {1, -1}} : Rect{{0, 0}, {1, 1}}};
}

CanvasMesh::Corners CanvasMesh::GetCorners(const Rect& rect) {
    const Vec2 max = rect.GetMax();
    return {rect.min, Vec2(rect.min.x, max.y), max, Vec2(max.x, rect.min.y)};
}

void CanvasMesh::Add(const CanvasQuad& quad) {
    // `Clear` leaves the old bounds standing, so the first quad has to start them afresh.
    if (quads.empty()) lowest = highest = quad.corners[0].position;
    for (const CanvasVertex& corner : quad.corners) {
        lowest = glm::min(lowest, corner.position);
        highest = glm::max(highest, corner.position);
    }
    quads.push_back(quad);
}

void CanvasMesh::Add(const Corners& corners, const TexturePatch& patch, Color color, float threshold) {
    Add({.corners = {{{corners[0], patch.GetUv({0, 0}), color},
                      {corners[1], patch.GetUv({0, 1}), color},
                      {corners[2], patch.GetUv({1, 1}), color},
                      {corners[3], patch.GetUv({1, 0}), color}}},
         .texture = patch.texture,
         .threshold = threshold});
}

void CanvasMesh::Add(const Rect& rect, const TexturePatch& patch, Color color) {
    Add(GetCorners(rect), patch, color);
}

void CanvasMesh::Clear() {
    quads.clear();
    opaqueRect = {};
}

// The absolute values of the axes keep the size positive under turns and mirroring: a 4 by 2
// rectangle turned by 90 degrees gives 2 by 4.
Rect TransformBounds(const Mat4& matrix, const Rect& rect) {
    const Vec2 right = Vec2(matrix[0]);
    const Vec2 up = Vec2(matrix[1]);
    const Vec2 center = Vec2(matrix[3]) + right * rect.GetCenter().x + up * rect.GetCenter().y;
    const Vec2 size = glm::abs(right) * rect.size.x + glm::abs(up) * rect.size.y;
    return {center - size * 0.5f, size};
}
