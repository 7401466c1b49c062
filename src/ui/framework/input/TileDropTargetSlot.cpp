/*
 * Reports a drop only for a tile that is being carried, so a drag that merely scrolled its shelf
 * raises nothing on a slot.
 */
#include "ui/framework/input/TileDropTargetSlot.h"

#include "engine/templates/Fields.h"
#include "ui/framework/input/TileDragHandler.h"

void TileDropTargetSlot::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, slotId, type);
}
COMPONENT(TileDropTargetSlot);

void TileDropTargetSlot::OnDrop(PointerEvent& event) {
    const Ref<TileDragHandler> tile = event.dragTarget ? event.dragTarget->GetComponent<TileDragHandler>() : nullptr;
    if (tile && tile->IsCarried()) droppedToTarget.Raise(GetObject(), event.dragTarget);
}
