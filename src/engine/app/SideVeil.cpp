/*
 * Blends the colours of the active veils into one value for the side pictures' shader.
 */
#include "engine/app/SideVeil.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Graphic.h"
#include "engine/scene/LiveComponents.h"

COMPONENT(SideVeil);

Vec4 SideVeil::MixAll() {
    Vec4 mix(0);
    for (const Component* veil : LiveComponents::Of<SideVeil>()) {
        const Ref<Graphic> graphic = veil->GetComponent<Graphic>();
        if (!graphic || !graphic->IsActiveAndEnabled()) continue;
        const auto [r, g, b, a] = graphic->GetColor();
        // Starting from zero keeps the colour premultiplied: two veils of opacity 0.5 give 0.5,
        // then 0.75.
        mix = glm::mix(mix, Vec4(r, g, b, 1), a * CanvasGroup::GetInheritedAlpha(veil->GetObject()));
    }
    return mix;
}
