#pragma once

#include "engine/graphics/Material.h"
#include "engine/rendering/Renderer.h"

#include <memory>
#include <vector>

class Mesh;

/// Draws a mesh at its object's pose, once with each of its materials (a body, then its ink hull).
class MeshRenderer : public Renderer {
public:
    void Describe(Fields& f) override;

    void SetMesh(std::shared_ptr<Mesh> value) { mesh = std::move(value); }
    void SetMaterials(std::vector<std::shared_ptr<Material>> value) { materials = std::move(value); }
    /// With one, the mesh goes into the camera's depth texture, and the materials get the sampler `depthTexture`.
    void SetDepthMaterial(std::shared_ptr<Material> value) { depthMaterial = std::move(value); }

    size_t GetMaterialCount() const { return materials.size(); }
    const Material& GetMaterial(size_t index = 0) const { return *materials.at(index); }
    /// For changing this object's look alone: a material that others share is copied first.
    Material& EditMaterial(size_t index = 0);

    bool IsSeeThrough() const override;
    void Draw(const DrawContext& context) override;
    bool UsesDepthTexture() const override { return depthMaterial != nullptr; }
    void DrawDepth(const DrawContext& context) override;

protected:
    /// For a subclass's own uniforms; the shader is in use.
    virtual void SetUniforms(Shader&, const DrawContext&) {}

private:
    void DrawWith(const Material& material, const DrawContext& context);

    std::shared_ptr<Mesh> mesh;
    std::vector<std::shared_ptr<Material>> materials;
    std::shared_ptr<Material> depthMaterial;
};
