#pragma once

#include "engine/effects/Emitter.h"

/// The swoosh behind a swing: a sheet between two points of a limb or a prop, smoothed along the way that they have
/// come and fading with age. Its own object stands still on an effect layer; the template battle/hand-prop has one.
class FX_MeleeWeaponTrail : public Emitter {
public:
    /// It gives off nothing while either is missing.
    Ref<Transform> base;
    Ref<Transform> tip;

    void Describe(Fields& f) override;

    void Play() override;
    void Stop() override { isEmitting = false; }
    void Clear() override;
    bool IsPlaying() const override { return isEmitting || !points.empty(); }
    void SetStartColor(Color value) override { startColor = value; }

protected:
    void Advance(float seconds) override;
    void BuildMesh(CanvasMesh& mesh) override;

private:
    /// Both places are in the world.
    struct Point {
        Vec3 base;
        Vec3 tip;
        float age;
    };

    bool NeedsNewPoint(Vec3 tipPlace) const;
    /// `along` counts points from the oldest, and may lie between two.
    Point GetSmoothPoint(float along) const;
    std::array<CanvasVertex, 2> GetEdge(const Point& point, const TexturePatch& patch) const;

    /// It stops by itself after so many seconds; 0 for never.
    float emitTime = 0;
    float lifeTime = 1;
    /// Both run from new to old. A size is what the sheet reaches beyond base and tip, as a fraction of their distance.
    std::vector<Color> colors{Color::White(), Color::White().WithAlpha(0)};
    std::vector<float> sizes{0};
    /// The tip leaves a new point when it has gone the least distance and has turned by `maxAngle` degrees, or has gone
    /// the greatest distance.
    float minVertexDistance = 4;
    float maxVertexDistance = 40;
    float maxAngle = 3;
    int subdivisions = 4;

    bool isEmitting = false;
    float emitted = 0;
    Color startColor;
    /// Oldest first. While it emits, the last one follows the limb.
    std::vector<Point> points;
};
