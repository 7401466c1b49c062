/*
 * Measures how far a point is from a single ball, box, hose or plate, negative inside. `Place`
 * sets the transforms and a bounding sphere, and must run before `GetDistance`, which moves the
 * point into the piece's own space and measures it there.
 */
#include "engine/clay/ClayPiece.h"

#include <algorithm>
#include <limits>

namespace {

constexpr float endless = std::numeric_limits<float>::max();
constexpr float tiny = 1e-6f;

// The share from 0 to 1 at which the line comes nearest to the point. If both ends coincide,
// `tiny` avoids a division by zero and the share is 0.
template <class Vector>
float ShareAlong(Vector point, Vector from, Vector to) {
    const Vector line = to - from;
    return std::clamp(glm::dot(point - from, line) / std::max(glm::dot(line, line), tiny), 0.0f, 1.0f);
}

// Exact for equal radii: radius 2 and a point 5 away give 2.5 * 1.5 / 1.25 = 3. Otherwise an
// estimate. At the centre the formula would be 0 / 0, so the smallest radius is used.
float DistanceToBall(Vec3 point, Vec3 radii) {
    const float scaled = glm::length(point / radii);
    if (scaled < tiny) return -std::min({radii.x, radii.y, radii.z});
    return scaled * (scaled - 1) / glm::length(point / (radii * radii));
}

/// `beyond` says how far the point lies outside each pair of faces.
template <class Vector>
float DistanceToRoundedEdges(Vector beyond, float round) {
    // Measures to a shape smaller by `round`, then grows it again, which rounds the edges. With
    // `round` 2, the sharp corner of a plain box has (2, 2, 0) here and ends up 2.83 - 2 = 0.83
    // outside.
    beyond += round;
    float deepest = beyond[0];
    for (int axis = 1; axis < Vector::length(); ++axis) deepest = std::max(deepest, beyond[axis]);
    return glm::length(glm::max(beyond, 0.0f)) + std::min(deepest, 0.0f) - round;
}

float DistanceToHose(Vec3 point, const std::vector<Vec4>& path) {
    float distance = endless;
    for (size_t i = 1; i < path.size(); ++i) {
        // The radius in `w` is blended along with the position, so a hose can taper.
        const Vec4 nearest = glm::mix(path[i - 1], path[i], ShareAlong(point, Vec3(path[i - 1]), Vec3(path[i])));
        distance = std::min(distance, glm::distance(point, Vec3(nearest)) - nearest.w);
    }
    return distance;
}

float DistanceToOutline(Vec2 point, const std::vector<Vec2>& outline) {
    float squared = endless;
    bool isInside = false;
    // Starting from the last corner closes the outline, which must not be empty.
    Vec2 from = outline.back();
    for (const Vec2 to : outline) {
        const Vec2 away = point - glm::mix(from, to, ShareAlong(point, from, to));
        squared = std::min(squared, glm::dot(away, away));
        // An edge counts only if its ends lie on different sides of the row, so level edges never
        // reach the division below, and a corner on the row is not counted twice.
        const bool crossesRow = (from.y > point.y) != (to.y > point.y);
        if (crossesRow && point.x < glm::mix(from.x, to.x, (point.y - from.y) / (to.y - from.y))) isInside = !isInside;
        from = to;
    }
    return isInside ? -std::sqrt(squared) : std::sqrt(squared);
}

}  // namespace

void ClayPiece::Place(const Mat4& frame) {
    toFigure = frame;
    toPiece = glm::inverse(frame);

    std::vector<Vec4> spheres = path;
    // Uses the same curve as `GetDistance`: with `bend` 0.01, a corner at x = 10 lies at z = -1.
    for (const Vec2 corner : outline) spheres.emplace_back(corner, -bend * corner.x * corner.x, size.z);
    if (shape == Shape::Ball) spheres.emplace_back(0, 0, 0, std::max({size.x, size.y, size.z}));
    if (shape == Shape::Box) spheres.emplace_back(0, 0, 0, glm::length(size));

    Vec3 middle{0};
    for (const Vec4 sphere : spheres) middle += Vec3(sphere) / static_cast<float>(spheres.size());
    reach = 0;
    for (const Vec4 sphere : spheres) reach = std::max(reach, glm::distance(middle, Vec3(sphere)) + sphere.w);
    center = frame * Vec4(middle, 1);
}

float ClayPiece::GetDistance(Vec3 point) const {
    const Vec3 local = toPiece * Vec4(point, 1);
    switch (shape) {
    case Shape::Ball: return DistanceToBall(local, size);
    case Shape::Box: return DistanceToRoundedEdges(glm::abs(local) - size, round);
    case Shape::Hose: return DistanceToHose(local, path);
    case Shape::Plate: break;
    }
    // Adding the curve back flattens the plate, so its depth is measured as if it were straight.
    const float depth = std::abs(local.z + bend * local.x * local.x) - size.z;
    return DistanceToRoundedEdges(Vec2(DistanceToOutline(Vec2(local), outline), depth), round);
}
