/*
 * Merges the distances of a part's pieces, in list order, into one distance that is negative
 * inside the clay. The order matters, since a cut only works on what was added before it.
 */
#include "engine/clay/ClayPart.h"

namespace {

// Lowers the smaller distance where the two differ by less than `width`: 2 and 2 with width 4 give
// 1. With width 0 it is a plain minimum, and the division is not reached.
float JoinSoftly(float a, float b, float width) {
    const float overlap = width - std::abs(a - b);
    return std::min(a, b) - (overlap > 0 ? overlap * overlap / (4 * width) : 0);
}

float Apply(const ClayPiece& piece, float softness, Vec3 point, float distance) {
    switch (piece.effect) {
    case ClayPiece::Effect::Cut: return -JoinSoftly(-distance, piece.GetDistance(point), softness);
    case ClayPiece::Effect::Keep: return -JoinSoftly(-distance, -piece.GetDistance(point), softness);
    case ClayPiece::Effect::Add: break;
    }
    // From there on the join would return `distance` unchanged, so the exact distance is not
    // worked out.
    if (piece.IsBeyond(point, distance + softness)) return distance;
    return JoinSoftly(distance, piece.GetDistance(point), softness);
}

}  // namespace

float ClayPart::GetDistance(Vec3 point) const {
    float distance = farAway;
    for (const ClayPiece& piece : pieces) {
        if (distance >= farAway && piece.effect != ClayPiece::Effect::Add) continue;
        distance = Apply(piece, piece.softness, point, distance);
    }
    // Cuts can raise the distance above `farAway`, which callers take as the upper limit.
    return std::min(distance, farAway);
}

float ClayPart::GetFormDistance(Vec3 point) const {
    float distance = farAway;
    for (const ClayPiece& piece : pieces) {
        if (piece.isLit) distance = Apply(piece, std::max(piece.softness, wide), point, distance);
    }
    return distance;
}
