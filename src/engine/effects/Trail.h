#pragma once

#include "engine/effects/Emitter.h"
#include "engine/effects/Ribbon.h"

/// A ribbon along the way that its object has come, thinning out behind it.
class Trail : public Emitter {
public:
    void Describe(Fields& f) override;

    void Play() override { emitting = true; }
    void Stop() override { emitting = false; }
    void Clear() override;
    bool IsPlaying() const override { return emitting || !marks.empty(); }
    void SetStartColor(Color value) override { startColor = value; }

protected:
    void Advance(float seconds) override;
    void BuildMesh(CanvasMesh& mesh) override;

private:
    struct Mark {
        Vec3 position;
        float age;
        Color color;
    };

    /// Seconds until a piece of it is gone.
    float lifetime = 0.3f;
    float width = 24;

    bool emitting = false;
    Color startColor;
    /// In the world, oldest first.
    std::vector<Mark> marks;
    std::vector<RibbonPoint> points;
};
