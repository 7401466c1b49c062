#pragma once

#include "engine/rendering/DrawContext.h"

#include <vector>

class Camera;
class Renderer;
enum class FaderSide;

/// Draws the world: the cameras into their textures and into the window, and the overlay canvases on top.
/// It is a world service only to keep its lists' memory from frame to frame.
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

    void CollectCameras();
    void Paint(Camera& camera, FaderSide side);
    void CollectRenderers(const Camera& camera, const Mat4& view, FaderSide side);
    void PaintDepthTexture(Camera& camera, DrawContext& context);

    std::vector<Camera*> cameras;
    std::vector<Entry> entries;
};
