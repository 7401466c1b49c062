/*
 * Turns drags and wheel movements into motion of `spin`, which the map's controller advances and
 * reads in each frame. An empty `finger` matches no pointer, so a drag that began while input was
 * off has no effect.
 */
#include "modes/pve/screens/map/MapCylinderSpinWithMouse.h"

#include "engine/templates/Fields.h"

COMPONENT(MapCylinderSpinWithMouse);

void MapCylinderSpinWithMouse::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, TouchDragSensitivity, degreesPerNotch);
    f.Add("SpeedDecay", spin.SpeedDecay);
}

void MapCylinderSpinWithMouse::OnBeginDrag(PointerEvent& event) {
    if (!useTouchInput) return;
    finger = event.pointerId;
    spin.BeginDrag();
}

void MapCylinderSpinWithMouse::OnDrag(PointerEvent& event) {
    // At a sensitivity of 7, a delta of -14 turns the map by 2 degrees.
    if (finger == event.pointerId) spin.Drag(-event.delta.y / TouchDragSensitivity);
}

void MapCylinderSpinWithMouse::OnEndDrag(PointerEvent& event) {
    if (finger != event.pointerId) return;
    finger.reset();
    spin.EndDrag();
}

void MapCylinderSpinWithMouse::OnWheel(PointerEvent& event) {
    if (useTouchInput) spin.Push(event.wheel.y * degreesPerNotch);
}
