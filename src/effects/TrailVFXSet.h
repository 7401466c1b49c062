#pragma once

#include <optional>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Math.h"
#include "engine/templates/TemplateRef.h"

class Fields;

/// Describes something that bursts at one point, flies along a curve and arrives at another: its effects, its path
/// and its time. It moves nothing itself. It is a value, so every flight takes a copy of its own.
struct TrailVFXSet {
    enum class CurveType {
        /// Straight in x, and with a kink in y.
        Original,
        /// One bend to the side.
        New,
        /// A bend to each side.
        Sine,
    };

    TemplateRef<> BurstVFX;
    /// The flying head with its trail.
    TemplateRef<> TrailVFX;
    /// A steady stream from start to destination, in place of a head.
    TemplateRef<> ConstantFlowVFX;
    TemplateRef<> DestVFX;

    // Both are points of the world.
    Vec3 StartPos{0};
    Vec3 DestPos{0};
    float FlyTime = 0.5f;
    /// In units a second. Above 0 it overrules `FlyTime`.
    float FlySpeed = 0;
    float MoveDelay = 0;
    /// Where the bend lies, as a fraction of the way counted from its middle.
    float CurveAmount = -0.2f;
    CurveType curveType = CurveType::Original;
    /// How far the bend reaches, as a fraction of half the way.
    float CurveHeight = 0.5f;
    /// It is given in degrees a second.
    float SpinSpeed = 0;
    /// The scales that the head passes through.
    std::vector<float> scaleValues;
    bool useTrailColor = true;
    Color TrailColor = Color::White();

    void Describe(Fields& f);

    /// A zero vector, a time of 0.5 and a curve amount of -0.2 each keep what the set has.
    void SetTrailParam(Vec3 start, Vec3 destination, float flyTime = 0.5f, float curveAmount = -0.2f,
                       std::optional<Color> color = {});
    /// The last point is the destination. Only an `Original` path also lists its start.
    std::vector<Vec3> CalculateSplineControlPoints(Vec3 startOffset = Vec3(0)) const;
    /// An empty path stands for the set's own.
    float CalculateFlyTime(const std::vector<Vec3>& path = {}) const;
};
ENUM_NAMES(TrailVFXSet::CurveType, Original, New, Sine);
