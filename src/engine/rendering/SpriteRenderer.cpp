/*
 * Collects the graphics of a subtree anew for each draw and sends them as one batch with the
 * camera's matrices.
 */
#include "engine/rendering/SpriteRenderer.h"

#include "engine/canvas/Graphic.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(SpriteRenderer);

void SpriteRenderer::Describe(Fields& f) {
    Renderer::Describe(f);
    FIELDS(f, faceCamera, depthTest);
}

void SpriteRenderer::Draw(const DrawContext& context) {
    // The turn comes before Gather, which reads the world matrices that depend on it.
    if (faceCamera) GetTransform().SetRotation(glm::inverse(glm::quat_cast(context.view)));
    batch.Clear();
    Gather(GetObject());
    batch.Draw(context.projection * context.view, {.depthTest = depthTest});
}

void SpriteRenderer::Gather(const SceneObject& object) {
    for (const auto& component : object.GetAllComponents()) {
        auto* graphic = dynamic_cast<Graphic*>(component.get());
        if (graphic && graphic->IsActiveAndEnabled()) batch.Add(*graphic, object.GetTransform().GetWorldMatrix());
    }
    for (const auto& child : object.GetChildren()) {
        // A child with a SpriteRenderer of its own is left out with all below it.
        if (child->IsActiveSelf() && !child->GetComponent<SpriteRenderer>()) Gather(*child);
    }
}
