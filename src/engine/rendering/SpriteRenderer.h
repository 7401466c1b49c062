#pragma once

#include "engine/canvas/CanvasBatch.h"
#include "engine/rendering/Renderer.h"

/// Shows the graphics in and below its object (images, labels, effects) in the 3-D world, in sibling order.
/// A canvas above it leaves them out.
class SpriteRenderer final : public Renderer {
public:
    void Describe(Fields& f) override;

    bool IsSeeThrough() const override { return true; }
    void Draw(const DrawContext& context) override;

    /// Turns the object the way the camera that draws it is turned.
    bool faceCamera = true;
    /// Solid things in front hide it.
    bool depthTest = true;

private:
    void Gather(const SceneObject& object);

    CanvasBatch batch;
};
