/*
 * Holds the settings of a flight and works out its control points and its duration from them.
 */
#include "effects/TrailVFXSet.h"

#include "engine/templates/Fields.h"

void TrailVFXSet::Describe(Fields& f) {
    FIELDS(f, BurstVFX, TrailVFX, ConstantFlowVFX, DestVFX, FlyTime, FlySpeed, MoveDelay, CurveAmount, curveType,
           CurveHeight, SpinSpeed, scaleValues, useTrailColor, TrailColor);
}

void TrailVFXSet::SetTrailParam(Vec3 start, Vec3 destination, float flyTime, float curveAmount,
                                std::optional<Color> color) {
    // A point within about 0.00001 of the origin counts as not given, so the origin itself cannot
    // be passed.
    const auto isGiven = [](Vec3 point) { return glm::dot(point, point) >= 1e-10f; };
    if (isGiven(start)) StartPos = start;
    if (isGiven(destination)) DestPos = destination;
    if (flyTime != 0.5f) FlyTime = flyTime;
    if (curveAmount != -0.2f) CurveAmount = curveAmount;
    if (color) TrailColor = *color;
}

std::vector<Vec3> TrailVFXSet::CalculateSplineControlPoints(Vec3 startOffset) const {
    const Vec3 start = StartPos + startOffset;
    const Vec3 way = DestPos - start;
    // The signs put the bend above a path that rises and below one that falls, on the side of its start.
    const float side = (way.x < 0) == (way.y < 0) ? 1 : -1;
    // This is the way turned by a right angle. From (0, 0) to (4, 2) at a height of 0.5 the bend
    // is (-0.5, 1), and `New` with an amount of -0.2 puts its point at (0.7, 1.6).
    const Vec3 bend = Vec3(-way.y, way.x, 0) * (0.5f * side * CurveHeight);
    if (curveType == CurveType::New) return {start + way * (0.5f + CurveAmount) + bend, DestPos};
    if (curveType == CurveType::Sine) return {start + way * 0.25f + bend, start + way * 0.75f - bend, DestPos};

    Vec3 middle = start + way * 0.5f;
    middle.y = start.y + way.y * std::clamp(0.5f + CurveAmount, 0.0f, 1.0f);
    return {start, middle, DestPos};
}

float TrailVFXSet::CalculateFlyTime(const std::vector<Vec3>& path) const {
    if (FlySpeed <= 0) return FlyTime;
    if (path.empty()) return CalculateFlyTime(CalculateSplineControlPoints());
    // Adds up the straight legs from `StartPos` through the points, not the length of the curve:
    // 11 units at a speed of 5.5 take 2 seconds.
    float length = 0;
    Vec3 last = StartPos;
    for (const Vec3 point : path) length += glm::distance(std::exchange(last, point), point);
    return length / FlySpeed;
}
