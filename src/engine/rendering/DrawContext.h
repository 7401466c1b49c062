#pragma once

#include "engine/base/Math.h"

#include <array>

class Shader;
class Texture;

/// What a renderer needs to know of the camera that draws it.
struct DrawContext {
    static constexpr int mostLights = 4;

    Mat4 view{1};
    Mat4 projection{1};
    /// The pixels that are drawn into; `gl_FragCoord.xy - viewport.min` counts from the camera's own corner.
    Rect viewport;
    /// Depth of the renderers that ask for it, as large as the viewport. Null if none does, and while it is drawn.
    Texture* depthTexture = nullptr;

    /// In world space. With w = 0 the direction towards the light, with w = 1 its place.
    std::array<Vec4, mostLights> lightPlaces{};
    /// Colour times intensity; w is the range.
    std::array<Vec4, mostLights> lightColors{};
    int lightCount = 0;

    /// Sets the uniforms of shaders/scene.glsl on the shader in use.
    void Apply(Shader& shader, const Mat4& model) const;
};
