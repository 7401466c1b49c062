#include "core/motion/Numerics.h"

#include "core/util/QelRandom.h"
#include "engine/animation/Curve.h"
#include "engine/scene/World.h"

namespace EngineUtils {

float TickTowards(float value, float target, float perSecondUp, float perSecondDown) {
    const float seconds = World::GetClock().GetFrameTime();
    return std::clamp(target, value - std::abs(perSecondDown) * seconds, value + std::abs(perSecondUp) * seconds);
}

Curve CreateAnimationBellCurve(float duration) {
    return Curve({{0, 0, 0, 0}, {duration / 2, 1, 0, 0}, {duration, 0, 0, 0}});
}

Vec3 QuadraticCurveLerp(Vec3 start, Vec3 control, Vec3 end, float share) {
    return glm::mix(glm::mix(start, control, share), glm::mix(control, end, share), share);
}

float CalculateTimeOverDistance(std::span<const Vec3> path, float speed) {
    float seconds = 0;
    for (size_t i = 1; i < path.size(); ++i) seconds += glm::distance(path[i - 1], path[i]) / speed;
    return seconds;
}

float RoundToDecimalPlaces(float value, int digits) {
    const float scale = std::pow(10.0f, static_cast<float>(digits));
    return std::nearbyint(value * scale) / scale;
}

float Snap(float step, float value) {
    return std::nearbyint(value / step) * step;
}

double Lerp(double from, double to, float share) {
    return std::lerp(from, to, std::clamp<double>(share, 0, 1));
}

float GetNormalizedValue(float value, float min, float max) {
    return (value - min) / (max - min);
}

bool InRange(float range, Vec3 position, Vec3 target) {
    const Vec3 way = target - position;
    return glm::dot(way, way) <= range * range;
}

Vec3 ClosestPointOnBounds(Vec3 position, const Bounds& bounds) {
    return glm::clamp(position, bounds.min, bounds.max);
}

Vec3 RandomPointInsideBounds(const Bounds& bounds) {
    const Vec3 shares{QelRandom::GetValue(), QelRandom::GetValue(), QelRandom::GetValue()};
    return glm::mix(bounds.min, bounds.max, shares);
}

}  // namespace EngineUtils
