#pragma once

#include "engine/rendering/MeshRenderer.h"

class Transform;

/// A mesh that is bent by bones. Its shaders get `uniform mat4 bones[]`, each from the mesh's space to the space of
/// this object; shaders/skin.glsl blends them.
class SkinnedMeshRenderer : public MeshRenderer {
public:
    static constexpr size_t mostBones = 48;

    struct Bone {
        Ref<Transform> transform;
        /// From the mesh's space to the bone's, in the pose in which the mesh was made.
        Mat4 bindPose{1};
    };

    void SetBones(std::vector<Bone> value);

protected:
    void SetUniforms(Shader& shader, const DrawContext& context) override;

private:
    std::vector<Bone> bones;
};
