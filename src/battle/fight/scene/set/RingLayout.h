#pragma once

#include "engine/base/Math.h"

/// The measures of the ring. The mat is at height 0, the fighters stand on the x axis, and the camera is towards +z.
namespace RingLayout {

/// The platform's middle and half its size, as x and z.
inline constexpr Vec2 middle{0, -80};
inline constexpr Vec2 halfSize{430, 520};
/// The ropes run this far inside the platform's edge.
inline constexpr float apronWidth = 42;
inline constexpr float floorHeight = -130;

}  // namespace RingLayout
