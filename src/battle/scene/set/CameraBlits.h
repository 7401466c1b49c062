#pragma once

#include <memory>

#include "engine/scene/Component.h"

class RenderTexture;

/// Lets the camera beside it draw into its texture only every few frames. The last picture stays in between.
class CameraBlits : public Component {
public:
    /// A view gives its camera a new texture in its own late hook.
    static constexpr int executionOrder = 10;

    /// Anything below 1 counts as 1.
    int everyNframe = 20;

    void Describe(Fields& f) override;
    void OnLateFrame() override;

private:
    std::weak_ptr<RenderTexture> drawn;
    int framesSinceDrawn = 0;
};
