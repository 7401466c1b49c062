/*
 * Sets up the materials of a clay figure or prop and keeps them in step with its rim and its
 * fading. `Show` starts from a rimless, opaque state, and `FitMaterials` then changes shaders,
 * depth material and blending only where the wanted state differs from the present one. The
 * uniforms are passed on at each draw from the public fields.
 */
#include "engine/figures/ClayRenderer.h"

#include "engine/figures/FigureAsset.h"
#include "engine/graphics/RenderQuality.h"
#include "engine/graphics/Shader.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"

namespace {

constexpr float figureOutline = 5.3f;
constexpr float propOutline = 3.8f;
/// Scenery may reach below its origin.
constexpr float bottomless = -1e5f;

}  // namespace

void ClayRenderer::Show(const FigureAsset& asset, bool isProp) {
    body = std::make_shared<Material>(Shader::Load(isProp ? "clay/plain" : "clay/rimless"));
    body->Set("prints", asset.GetPrints());
    const Tones paint = asset.GetModel().paint ? asset.GetModel().paint->tones : Tones();
    body->Set("paintLight", paint.light);
    body->Set("paintDark", paint.dark);

    // Only the back faces of the hull are drawn, so that it shows as a line around the body and
    // does not cover it.
    DrawState insideOut = DrawState::Solid();
    insideOut.cull = DrawState::Cull::Front;
    hull = std::make_shared<Material>(Shader::Load("clay/hull"), insideOut);
    hull->Set("outline", isProp ? propOutline : figureOutline);

    SetMesh(asset.GetMesh());
    SetMaterials({body, hull});
    SetDepthMaterial(nullptr);
    isFigure = !isProp;
    isFading = false;
    FitMaterials();
}

void ClayRenderer::FitMaterials() {
    // Late frames can come before the first `Show`.
    if (!body) return;
    const bool hasRim = isFigure && allowsRim && WorldService<RenderQuality>().rimLight;
    if (hasRim != UsesDepthTexture()) {
        body->SetShader(Shader::Load(hasRim ? "clay/body" : "clay/rimless"));
        SetDepthMaterial(hasRim ? std::make_shared<Material>(Shader::Load("clay/depth")) : nullptr);
    }
    if (isFading == (alpha < 1)) return;

    isFading = alpha < 1;
    for (const auto& material : {body, hull}) {
        DrawState state = material->GetState();
        state.blend = isFading ? DrawState::Blend::Alpha : DrawState::Blend::Opaque;
        material->SetState(state);
    }
    // His depth goes first, so that only his nearest surface is blended.
    if (isFading) SetMaterials({std::make_shared<Material>(Shader::Load("clay/depth"), body->GetState()), body, hull});
    if (!isFading) SetMaterials({body, hull});
}

void ClayRenderer::SetUniforms(Shader& shader, const DrawContext& context) {
    SkinnedMeshRenderer::SetUniforms(shader, context);
    const Mat4 toView = context.view * GetTransform().GetWorldMatrix();
    // The object's origin stands for the whole figure; the lower bound keeps the division below
    // finite when it is at or behind the camera. With a scale of 1, a projection factor of 2, a
    // viewport 1000 high and a distance of 10, a unit covers 1 * 2 * 1000 / 20 = 100 pixels.
    const float distance = std::max((context.projection * toView[3]).w, 1e-3f);
    shader.Set("pixelsPerUnit",
               glm::length(toView[1]) * context.projection[1][1] * context.viewport.size.y / (2 * distance));
    shader.Set("squash", squash);
    shader.Set("lag", lag);
    shader.Set("face", static_cast<float>(face));
    shader.Set("lowest", isFigure ? 0 : bottomless);
    shader.Set("alpha", alpha);
    shader.Set("desaturation", desaturation);
    shader.Set("fill", fill);
    shader.Set("outlineColor", outlineColor);
    shader.Set("outlineWidth", outlineWidth);
}
