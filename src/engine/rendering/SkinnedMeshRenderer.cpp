/*
 * Keeps the bones of a mesh and turns their current places into the matrices that its shader gets.
 */
#include "engine/rendering/SkinnedMeshRenderer.h"

#include "engine/base/Log.h"
#include "engine/graphics/Shader.h"
#include "engine/scene/Transform.h"

void SkinnedMeshRenderer::SetBones(std::vector<Bone> value) {
    // SetUniforms fills an array of this fixed size without a check of its own.
    if (value.size() > mostBones) Throw("A mesh can have {} bones, not {}", mostBones, value.size());
    bones = std::move(value);
}

void SkinnedMeshRenderer::SetUniforms(Shader& shader, const DrawContext&) {
    const Mat4 fromWorld = glm::inverse(GetTransform().GetWorldMatrix());
    std::array<Mat4, mostBones> matrices;
    std::ranges::transform(bones, matrices.begin(), [&](const Bone& bone) {
        // A bone without a transform gets the identity, which leaves its vertices unbent.
        return bone.transform ? fromWorld * bone.transform->GetWorldMatrix() * bone.bindPose : Mat4(1);
    });
    shader.Set("bones", std::span(matrices).first(bones.size()));
}
