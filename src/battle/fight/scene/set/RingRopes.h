#pragma once

#include <array>

#include "engine/rendering/MeshRenderer.h"

/// The paint of a ring. Each pair is a colour in the light and in the shade.
struct RingColors {
    using Pair = std::array<Color, 2>;

    Pair posts;
    Pair pads;
    Pair outerRopes;
    Pair middleRope;
    Pair skirt;
    /// The mat's pair is its colour under the lamps and at its far edge.
    Pair mat;
    Color emblem;

    void Describe(Fields& f);
};

/// Draws the ring's posts, pads, skirt and ropes as one mesh. The ropes give way to bodies and swing back.
class RingRopes : public MeshRenderer {
public:
    void OnFrame() override;

    void Build(const RingColors& colors);
    /// Sets the nearest ropes swinging. A `strength` of 1 is a light knock.
    void Pluck(Vec3 place, float strength);
    /// Makes all ropes bounce, as after a slam.
    void Rattle(float strength);
    /// For this frame, bends the ropes that a body at this place would pass through.
    void Lean(Vec3 place);

protected:
    void SetUniforms(Shader& shader, const DrawContext& context) override;

private:
    /// The ropes of one side. In the vectors, x is outwards and y is up.
    struct Side {
        Vec2 offset{0};
        Vec2 speed{0};
        /// Where the bend is deepest, from 0 at one post to 1 at the other.
        float along = 0.5f;
    };

    std::array<Side, 4> sides;
};
