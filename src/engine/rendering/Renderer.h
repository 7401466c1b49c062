#pragma once

#include "engine/rendering/DrawContext.h"
#include "engine/scene/Component.h"

/// Something that cameras draw while it is active and enabled and its layer is in their culling mask.
/// They draw by sorting order; within one order solid things first, then see-through ones from back to front.
class Renderer : public Component {
public:
    void Describe(Fields& f) override;

    int GetSortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value) { sortingOrder = value; }

    virtual bool IsSeeThrough() const { return false; }
    virtual void Draw(const DrawContext& context) = 0;

    /// Whoever says yes is first drawn with `DrawDepth` into `DrawContext::depthTexture`.
    virtual bool UsesDepthTexture() const { return false; }
    virtual void DrawDepth(const DrawContext&) {}

private:
    int sortingOrder = 0;
};
