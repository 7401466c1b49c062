#pragma once

#include "engine/base/Event.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"

/// A place on which a tile with a `TileDragHandler` can be dropped.
class TileDropTargetSlot : public Component, public IDropHandler {
public:
    /// What these two mean is up to the screen.
    int slotId = 0;
    int type = 0;
    /// With the slot and the tile.
    Event<Ref<SceneObject>, Ref<SceneObject>> droppedToTarget;

    void Describe(Fields& f) override;
    void OnDrop(PointerEvent& event) override;
};
