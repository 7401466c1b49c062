/*
 * Draws one mesh once for each material. `Draw` and `DrawDepth` differ only in the material that
 * they give to `DrawWith`, which sets up the shader and then the uniforms before it draws.
 */
#include "engine/rendering/MeshRenderer.h"

#include "engine/graphics/Gl.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Shader.h"
#include "engine/rendering/Shapes.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(MeshRenderer);

void MeshRenderer::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(f, mesh, materials, depthMaterial);
}

Material& MeshRenderer::EditMaterial(size_t index) {
    std::shared_ptr<Material>& material = materials.at(index);
    // A count above 1 means that someone else holds the material too. The copy takes this slot,
    // and the others keep the old one.
    if (material.use_count() > 1) material = std::make_shared<Material>(*material);
    return *material;
}

bool MeshRenderer::IsSeeThrough() const {
    // The first material decides for the whole renderer, since it is sorted as one thing.
    return !materials.empty() && !materials.front()->GetState().depthWrite;
}

void MeshRenderer::Draw(const DrawContext& context) {
    for (const auto& material : materials) DrawWith(*material, context);
}

void MeshRenderer::DrawDepth(const DrawContext& context) {
    DrawWith(*depthMaterial, context);
}

void MeshRenderer::DrawWith(const Material& material, const DrawContext& context) {
    if (!mesh) return;
    constexpr int depthUnit = 0;
    // The material is given the units after 0, which is kept for the depth texture.
    Shader& shader = material.Use(depthUnit + 1);
    if (context.depthTexture) shader.Set("depthTexture", *context.depthTexture, depthUnit);
    const Mat4& model = GetTransform().GetWorldMatrix();
    context.Apply(shader, model);
    // Comes last, so a subclass can also replace a uniform set above.
    SetUniforms(shader, context);

    // A mirrored object turns its triangles over.
    const bool isMirrored = glm::determinant(model) < 0;
    if (isMirrored) glFrontFace(GL_CW);
    mesh->Draw();
    // This state outlasts the draw and would turn the next mesh inside out.
    if (isMirrored) glFrontFace(GL_CCW);
}
