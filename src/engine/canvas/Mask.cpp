/*
 * Adds a mask from a template, switched on or off by the word's value, and works out its clip
 * rectangle in world space.
 */
#include "engine/canvas/Mask.h"

#include "engine/canvas/CanvasMesh.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateNode.h"

namespace {

void BuildMask(TemplateNode& node, JsonView enabled) {
    node.GetObject().GetRect();
    node.GetObject().GetOrAddComponent<Mask>()->SetEnabled(enabled.AsBool());
}

}  // namespace

COMPONENT(Mask);
TEMPLATE_WORD("mask", BuildMask);

void Mask::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, maskMargin);
}

// The margin is added before the matrix, so it scales with the object. A turned object clips to
// the larger upright rectangle around it.
Rect Mask::GetClipRect() const {
    const RectTransform* rect = GetObject().FindRect();
    return rect ? TransformBounds(GetTransform().GetWorldMatrix(), rect->GetLocalRect().Grow(maskMargin)) : Rect{};
}
