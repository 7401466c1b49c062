/*
 * Cuts rectangles into pieces that do not overlap, so that what is left around one or many covers
 * is listed without any pixel twice.
 */
#include "engine/canvas/Covers.h"

// The strips below and above take the full width: a 2 by 2 hole in the middle of 10 by 10 leaves
// two of 10 by 4 and two of 4 by 2.
std::array<Rect, 4> CutOut(const Rect& rect, const Rect& hole) {
    const Rect inner = rect.Intersect(hole);
    if (inner.IsEmpty()) return {rect};
    const Vec2 before = inner.min - rect.min;
    const Vec2 after = rect.GetMax() - inner.GetMax();
    return {Rect{rect.min, {rect.size.x, before.y}}, Rect{{rect.min.x, inner.GetMax().y}, {rect.size.x, after.y}},
            Rect{{rect.min.x, inner.min.y}, {before.x, inner.size.y}},
            Rect{{inner.GetMax().x, inner.min.y}, {after.x, inner.size.y}}};
}

void Covers::Add(const Rect& pixels) {
    if (!pixels.IsEmpty()) covers.push_back(pixels);
}

void Covers::AppendUncovered(const Rect& pixels, std::vector<Rect>& parts, size_t firstCover) const {
    if (pixels.IsEmpty()) return;
    if (firstCover == covers.size()) return parts.push_back(pixels);
    // Each piece goes on to the next cover by itself, and only what outlasts the last one is
    // appended.
    for (const Rect& part : CutOut(pixels, covers[firstCover])) AppendUncovered(part, parts, firstCover + 1);
}
