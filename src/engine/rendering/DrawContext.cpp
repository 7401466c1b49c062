/*
 * Hands the camera's matrices, viewport and lights to a shader together with one object's model
 * matrix. `depthTexture` is left to the renderer that reads it.
 */
#include "engine/rendering/DrawContext.h"

#include "engine/graphics/Shader.h"

void DrawContext::Apply(Shader& shader, const Mat4& model) const {
    shader.Set("model", model);
    shader.Set("view", view);
    shader.Set("projection", projection);
    shader.Set("viewport", Vec4(viewport.min, viewport.size));
    shader.Set("lightCount", lightCount);
    shader.Set("lightPlaces", lightPlaces);
    shader.Set("lightColors", lightColors);
}
