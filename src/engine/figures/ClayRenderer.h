#pragma once

#include "engine/rendering/SkinnedMeshRenderer.h"

class FigureAsset;

/// Draws a figure's clay: its depth for the rim, then the body in two flat tones, then the ink hull.
/// The `Figure` on its object adds it and keeps it up to date.
class ClayRenderer : public SkinnedMeshRenderer {
public:
    /// A prop has a thinner line, and neither rim nor prints.
    void Show(const FigureAsset& asset, bool isProp);

    void OnLateFrame() override { FitRim(); }

    /// Off, he has no rim whatever the `RenderQuality`.
    bool allowsRim = true;
    /// In the object's space, after the bones.
    Mat4 squash{1};
    /// How far the soft parts trail behind.
    Vec3 lag{0};
    int face = 0;

protected:
    void SetUniforms(Shader& shader, const DrawContext& context) override;

private:
    void FitRim();

    bool isFigure = false;
};
