#pragma once

#include "engine/base/Event.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"

/// Stands beside a scroll view and tells others when the player begins to drag it.
class AuxBeginDrag : public Component, public IDragHandler {
public:
    Event<const PointerEvent&> onBeginDrag;

    void OnBeginDrag(PointerEvent& event) override;
};
