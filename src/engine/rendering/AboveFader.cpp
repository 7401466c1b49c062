/*
 * Under a canvas, enabling gives the object a canvas of its own on the layer above the fader until
 * `liftedCanvas` is released; for renderers, `Lifts` searches the live flags whenever it is asked.
 */
#include "engine/rendering/AboveFader.h"

#include "engine/canvas/Canvas.h"
#include "engine/scene/LiveComponents.h"

COMPONENT(AboveFader);

bool AboveFader::Lifts(const SceneObject& object) {
    return std::ranges::any_of(LiveComponents::Of<AboveFader>(), [&](const Component* flag) {
        return flag->IsActiveAndEnabled() && object.IsInside(flag->GetObject());
    });
}

void AboveFader::OnEnable() {
    if (!Canvas::Of(GetObject())) return;
    const Ref<Canvas> canvas = GetObject().GetOrAddComponent<Canvas>();
    // The old layer and override are captured before they change below, so that the release can
    // restore them.
    liftedCanvas = Hold([canvas, layer = canvas->GetSortingLayer(), sortedItself = canvas->OverridesSorting()] {
        if (!canvas) return;
        canvas->SetSortingLayer(layer);
        canvas->SetOverrideSorting(sortedItself);
    });
    canvas->SetSortingLayer(Canvas::aboveFaderLayer);
    canvas->SetOverrideSorting(true);
}
