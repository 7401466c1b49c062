#pragma once

#include <span>

#include "engine/base/Math.h"

class Curve;

/// An upright box in space.
struct Bounds {
    Vec3 min{0};
    Vec3 max{0};
};

// Small sums for things that move. What GLM has (`mix`, `distance`, `clamp`) is not repeated.
namespace EngineUtils {

/// Moves `value` toward `target` by what the rate allows in this frame, never past it.
float TickTowards(float value, float target, float perSecondUp, float perSecondDown);
inline float TickTowards(float value, float target, float perSecond) {
    return TickTowards(value, target, perSecond, perSecond);
}

/// From 0 up to 1 and down again.
Curve CreateAnimationBellCurve(float duration);
Vec3 QuadraticCurveLerp(Vec3 start, Vec3 control, Vec3 end, float share);
float CalculateTimeOverDistance(std::span<const Vec3> path, float speed);

// Both round ties to the even neighbour.
float RoundToDecimalPlaces(float value, int digits);
float Snap(float step, float value);

/// Stays between its ends.
double Lerp(double from, double to, float share);
/// Where `value` lies between 0 at `min` and 1 at `max`; not clamped.
float GetNormalizedValue(float value, float min, float max);

template <class Number>
bool IsBetween(Number value, Number min, Number max) {
    return min <= value && value <= max;
}
bool InRange(float range, Vec3 position, Vec3 target);

Vec3 ClosestPointOnBounds(Vec3 position, const Bounds& bounds);
Vec3 RandomPointInsideBounds(const Bounds& bounds);

}  // namespace EngineUtils
