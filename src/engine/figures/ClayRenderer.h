#pragma once

#include "engine/rendering/SkinnedMeshRenderer.h"

class FigureAsset;

/// Draws a figure's clay: its depth for the rim, then the body in two flat tones, then the ink hull.
/// The `Figure` on its object adds it and keeps it up to date.
class ClayRenderer : public SkinnedMeshRenderer {
public:
    /// A prop has a thinner line, and neither rim nor prints.
    void Show(const FigureAsset& asset, bool isProp);

    void OnLateFrame() override { FitMaterials(); }
    bool IsSeeThrough() const override { return isFading; }

    /// Off, he has no rim whatever the `RenderQuality`.
    bool allowsRim = true;
    /// In the object's space, after the bones.
    Mat4 squash{1};
    /// How far the soft parts trail behind.
    Vec3 lag{0};
    int face = 0;
    /// Below 1 he fades as a whole, without showing his inside.
    float alpha = 1;
    /// How far his colours go towards grey, and then towards `fill` by its alpha.
    float desaturation = 0;
    Color fill{1, 1, 1, 0};
    /// The ink around him turns to this colour by its alpha, and is so many times as wide.
    Color outlineColor{1, 1, 1, 0};
    float outlineWidth = 1;

protected:
    void SetUniforms(Shader& shader, const DrawContext& context) override;

private:
    void FitMaterials();

    std::shared_ptr<Material> body;
    std::shared_ptr<Material> hull;
    bool isFigure = false;
    bool isFading = false;
};
