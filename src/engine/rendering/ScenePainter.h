#pragma once

#include "engine/rendering/DrawContext.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

class Camera;
class Renderer;
class RenderTexture;
enum class FaderSide;

/// Draws the world: the cameras into their textures and into the window, and the overlay canvases on top.
/// It is a world service.
class ScenePainter {
public:
    /// Into the upright picture; the rest of the window is left as it is.
    void PaintWindow();
    /// Into the camera's texture.
    void PaintTarget(Camera& camera);

private:
    struct Entry {
        Renderer* renderer;
        int sortingOrder;
        bool isSeeThrough;
        /// Rises towards the camera; 0 for solid things, which keep the order of their creation.
        float viewZ = 0;
    };

    /// A target that was drawn into lately.
    struct View {
        std::weak_ptr<RenderTexture> target;
        uint64_t frame = 0;
        /// How the camera stood for the first half of a picture whose second half is still to come.
        std::optional<DrawContext> begun{};
    };

    void CollectCameras();
    void PaintView(Camera& camera);
    void PaintHalf(Camera& camera, View& view);
    size_t CountFirstHalf() const;
    void Draw(std::span<const Entry> some, const DrawContext& context);
    void Paint(Camera& camera, FaderSide side);
    void CollectRenderers(const Camera& camera, const Mat4& view, FaderSide side);
    void PaintDepthTexture(Camera& camera, DrawContext& context);

    std::vector<Camera*> cameras;
    std::vector<Entry> entries;
    std::vector<View> views;
};
