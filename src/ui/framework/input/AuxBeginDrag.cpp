/*
 * Passes the start of a drag on to the listeners of `onBeginDrag`.
 */
#include "ui/framework/input/AuxBeginDrag.h"

COMPONENT(AuxBeginDrag);

void AuxBeginDrag::OnBeginDrag(PointerEvent& event) {
    onBeginDrag.Raise(event);
}
