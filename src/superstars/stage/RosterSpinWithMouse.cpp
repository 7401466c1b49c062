/*
 * Turns the figure of the loader above it by the horizontal part of a drag, and makes its model
 * fidget on a click.
 */
#include "superstars/stage/RosterSpinWithMouse.h"

#include "engine/templates/Fields.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/stage/CharacterModelScript.h"

COMPONENT(RosterSpinWithMouse);

namespace {

// A drag of 7 units turns him 5 degrees.
constexpr float degreesPerUnit = 5.0f / 7;

}  // namespace

void RosterSpinWithMouse::OnDrag(PointerEvent& event) {
    const Ref<CharacterLoader> loader = GetComponentInParents<CharacterLoader>();
    loader->SetYaw(loader->GetYaw() + event.delta.x * degreesPerUnit);
}

void RosterSpinWithMouse::OnPointerClick(PointerEvent&) {
    // The loader may have no model, and then a tap does nothing.
    if (const Ref<CharacterModelScript> model = GetComponentInParents<CharacterLoader>()->GetModel()) model->Fidget();
}
