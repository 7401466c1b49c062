#pragma once

#include <memory>

#include "engine/rendering/Renderer.h"

class RenderTexture;

/// Lets the camera beside it draw into its texture only every few frames. The last picture stays in between. It is a
/// renderer only to learn when the camera has really drawn, so its object has to be on a layer of that camera.
class CameraBlits : public Renderer {
public:
    /// A view gives its camera a new texture in its own late hook.
    static constexpr int executionOrder = 10;

    /// Anything below 1 counts as 1.
    int everyNframe = 20;

    void Describe(Fields& f) override;
    void OnLateFrame() override;
    void Draw(const DrawContext&) override;

private:
    std::weak_ptr<RenderTexture> drawn;
    int framesSinceDrawn = 0;
};
