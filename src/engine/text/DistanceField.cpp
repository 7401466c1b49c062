/*
 * Turns a glyph's outline into a picture of distances. The constructor starts each pixel at the
 * largest squared distance, lets Approach lower it for each segment that IsBuried does not reject,
 * and finally takes the root and gives it a sign from the glyph's coverage.
 */
#include "engine/text/DistanceField.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int fullCoverage = 255;

int GetCoverage(const GlyphOutline& outline, int x, int y) {
    if (x < 0 || y < 0 || x >= outline.size.x || y >= outline.size.y) return 0;
    return outline.coverage[y * outline.size.x + x];
}

/// Where the strokes of a glyph overlap, parts of their outlines lie inside it and would show as seams.
bool IsBuried(const GlyphOutline& outline, const GlyphOutline::Segment& segment) {
    // Looks at the four pixels around the segment's middle. Those outside the box count as 0, so
    // an edge on its border is kept.
    const Int2 corner(glm::round((segment.from + segment.to) * 0.5f));
    for (int y : {corner.y - 1, corner.y}) {
        for (int x : {corner.x - 1, corner.x}) {
            if (GetCoverage(outline, x, y) < fullCoverage) return false;
        }
    }
    return true;
}

/// Lowers the squared distances of the pixels within `spread` of a segment.
void Approach(std::vector<float>& squares, Int2 size, Vec2 from, Vec2 to, int spread) {
    const Int2 first = glm::max(Int2(glm::min(from, to)) - spread, 0);
    const Int2 last = glm::min(Int2(glm::max(from, to)) + spread + 1, size - 1);
    const Vec2 along = to - from;
    // Its dot product with an offset is the position along the segment, 0 at `from` and 1 at `to`.
    // The lower bound avoids dividing by zero when both ends coincide.
    const Vec2 projector = along / std::max(glm::dot(along, along), 1e-9f);
    for (int y = first.y; y <= last.y; ++y) {
        float* row = &squares[y * size.x];
        for (int x = first.x; x <= last.x; ++x) {
            const Vec2 offset = Vec2(x, y) - from;
            const Vec2 away = offset - along * std::min(std::max(glm::dot(offset, projector), 0.f), 1.f);
            row[x] = std::min(row[x], glm::dot(away, away));
        }
    }
}

}  // namespace

DistanceField::DistanceField(const GlyphOutline& outline, int spread)
    : size(outline.size + 2 * spread), pixels(size.x * size.y) {
    std::vector<float> squares(pixels.size(), spread * spread);
    // Moves pixel centres onto whole numbers: with a spread of 12, the centre of the box's first
    // pixel goes from 0.5 to 12, its index in the field.
    const float toPixelCentres = spread - 0.5f;
    for (const GlyphOutline::Segment& segment : outline.segments) {
        if (IsBuried(outline, segment)) continue;
        Approach(squares, size, segment.from + toPixelCentres, segment.to + toPixelCentres, spread);
    }
    for (int y = 0; y < size.y; ++y) {
        for (int x = 0; x < size.x; ++x) {
            const bool isInside = GetCoverage(outline, x - spread, y - spread) > fullCoverage / 2;
            const float share = std::sqrt(squares[y * size.x + x]) / spread;
            // With a spread of 12, 6 pixels inside gives 191.75, stored as 191, and 6 outside
            // gives 64.
            pixels[y * size.x + x] = uint8_t(128 + 127.5f * (isInside ? share : -share));
        }
    }
}
