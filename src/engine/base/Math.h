#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

using Int2 = glm::ivec2;
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Mat4 = glm::mat4;
using Quat = glm::quat;

// Space is right-handed: x to the right, y up, z towards the viewer. A camera looks along its -z.

inline constexpr Quat noRotation{1, 0, 0, 0};

/// Turns around z first, then x, then y.
Quat FromEulerDegrees(Vec3 degrees);
Vec3 ToEulerDegrees(Quat rotation);

/// An upright rectangle; `min` is its lower left corner.
struct Rect {
    Vec2 min{0};
    Vec2 size{0};

    static Rect FromCorners(Vec2 a, Vec2 b) { return {glm::min(a, b), glm::abs(b - a)}; }
    Vec2 GetMax() const { return min + size; }
    Vec2 GetCenter() const { return min + size * 0.5f; }
    Rect Grow(float margin) const { return {min - margin, size + 2 * margin}; }
    bool IsEmpty() const { return size.x <= 0 || size.y <= 0; }
    bool Contains(Vec2 point) const;
    /// Empty when the two do not overlap.
    Rect Intersect(const Rect& other) const;
    bool operator==(const Rect&) const = default;
};
