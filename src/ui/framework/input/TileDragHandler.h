#pragma once

#include "engine/base/Event.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"

/// Lets a tile be pulled up out of a shelf, carried to a `TileDropTargetSlot` and out again. Any other drag in the
/// shelf scrolls it. The screen does the moving in and out; a tile with a `Canvas` is carried at that canvas's order.
class TileDragHandler : public Component, public IDragHandler {
public:
    bool isDraggable = true;
    /// Cleared when the tile is picked up; the screen sets it when a slot takes the tile.
    bool isEquipped = false;
    /// Also for a drag that scrolls.
    Event<Ref<SceneObject>> beganDrag;
    Event<Ref<SceneObject>> wentBackToList;
    Event<Ref<SceneObject>> wentBackToSlot;

    void Describe(Fields& f) override;

    bool IsCarried() const { return isCarried; }
    bool IsScrolling() const { return static_cast<bool>(scrolledView); }
    void BackTileToList();
    void BackTileToSlot();

    void OnDisable() override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    Ref<SceneObject> FindShelf() const;
    void PickUp();
    void PutDown(bool cancelled);
    void SetCarried(bool value);

    bool isCarried = false;
    Ref<SceneObject> scrolledView;
    Ref<SceneObject> startParent;
    Vec3 startPosition{0};
    bool startedInSlot = false;
};
