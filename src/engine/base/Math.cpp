/*
 * Converts between rotations and angles in degrees, and tests and overlaps rectangles.
 */
#include "engine/base/Math.h"

#include <cmath>

Quat FromEulerDegrees(Vec3 degrees) {
    const Vec3 angles = glm::radians(degrees);
    return glm::angleAxis(angles.y, Vec3(0, 1, 0)) * glm::angleAxis(angles.x, Vec3(1, 0, 0)) *
           glm::angleAxis(angles.z, Vec3(0, 0, 1));
}

Vec3 ToEulerDegrees(Quat rotation) {
    const glm::mat3 m = glm::mat3_cast(rotation);
    // This is the cosine of x without its sign, so x comes out between -90 and 90 degrees.
    const float cosineX = std::hypot(m[0][1], m[1][1]);
    const float x = std::atan2(-m[2][1], cosineX);
    const bool pointsUpOrDown = cosineX < 1e-4f;
    // Here y and z turn around the same axis, so z is set to 0 and y takes the whole turn.
    if (pointsUpOrDown) return glm::degrees(Vec3(x, std::atan2(-m[0][2], m[0][0]), 0));
    return glm::degrees(Vec3(x, std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])));
}

// The lower and left edges belong to the rectangle, the upper and right ones do not, so adjoining
// rectangles share no point.
bool Rect::Contains(Vec2 point) const {
    const Vec2 max = GetMax();
    return point.x >= min.x && point.y >= min.y && point.x < max.x && point.y < max.y;
}

Rect Rect::Intersect(const Rect& other) const {
    const Vec2 low = glm::max(min, other.min);
    const Vec2 high = glm::min(GetMax(), other.GetMax());
    return {low, glm::max(high - low, Vec2(0))};
}
