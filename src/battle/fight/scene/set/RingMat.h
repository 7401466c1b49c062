#pragma once

#include <array>

#include "engine/rendering/MeshRenderer.h"

struct RingColors;

/// Draws the mat with its emblem, the wrestlers' shadows and the target's mark. It gives under a slam.
class RingMat : public MeshRenderer {
public:
    void OnCreate() override;
    void OnFrame() override;

    void Paint(const RingColors& colors);
    /// Sends a wave out from a place. A `strength` of 1 is a heavy step.
    void Strike(Vec3 place, float strength);
    /// Both last for this frame. Shadows beyond the fourth are left out.
    void CastShadow(Vec3 place, float radius);
    void MarkTarget(Vec3 place);

protected:
    void SetUniforms(Shader& shader, const DrawContext& context) override;

private:
    /// Each has x, z and a radius.
    std::array<Vec4, 4> shadows{};
    size_t shadowCount = 0;
    Vec3 mark{0};
    /// It has x, z, the wave's depth and the seconds since it began.
    Vec4 wave{0};
};
