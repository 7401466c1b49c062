/*
 * Turns a drag into one of two things, settled when it begins: a scroll, whose events are passed
 * on to the shelf, or a carry, in which the tile follows the finger. `scrolledView` is set during
 * the first and `isCarried` during the second, and the later handlers go by these two. The end
 * clears them and, after a carry, raises the event for the place where the tile now belongs.
 */
#include "ui/framework/input/TileDragHandler.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/input/PointerHandlers.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/ScrollView.h"

void TileDragHandler::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, isDraggable, isEquipped);
}
COMPONENT(TileDragHandler);

void TileDragHandler::BackTileToList() {
    isEquipped = false;
    wentBackToList.Raise(GetObject());
}

void TileDragHandler::BackTileToSlot() {
    isEquipped = true;
    wentBackToSlot.Raise(GetObject());
}

// A tile that is switched off hears no end of its drag.
void TileDragHandler::OnDisable() {
    PointerEvent end{.cancelled = true};
    SendEvent(std::exchange(scrolledView, nullptr), &IDragHandler::OnEndDrag, end);
    if (isCarried) PutDown(true);
}

void TileDragHandler::OnPotentialDrag(PointerEvent& event) {
    SendEvent(FindShelf(), &IDragHandler::OnPotentialDrag, event);
}

void TileDragHandler::OnBeginDrag(PointerEvent& event) {
    // A first movement of (3, 5) pulls the tile up, while (5, 3) or any downward one scrolls. An
    // equipped tile has no shelf to scroll, so it can be picked up in every direction.
    const bool pullsUp = event.delta.y >= std::abs(event.delta.x);
    scrolledView = pullsUp ? nullptr : FindShelf();
    if (!scrolledView && !isDraggable) return;
    scrolledView ? SendEvent(scrolledView, &IDragHandler::OnBeginDrag, event) : PickUp();
    beganDrag.Raise(GetObject());
}

void TileDragHandler::OnDrag(PointerEvent& event) {
    SendEvent(scrolledView, &IDragHandler::OnDrag, event);
    if (!isCarried) return;
    const Vec2 finger = Canvas::Of(GetObject())->ScreenToWorld(event.position);
    GetTransform().SetPosition({finger, GetTransform().GetPosition().z});
}

void TileDragHandler::OnEndDrag(PointerEvent& event) {
    SendEvent(std::exchange(scrolledView, nullptr), &IDragHandler::OnEndDrag, event);
    if (!isCarried) return;
    // This must come before the choice below: when cancelled it restores the `isEquipped` that
    // `PickUp` cleared, which sends the tile back to its slot.
    PutDown(event.cancelled);
    isEquipped ? BackTileToSlot() : BackTileToList();
}

Ref<SceneObject> TileDragHandler::FindShelf() const {
    const Ref<ScrollView> view = GetComponentInParents<ScrollView>();
    return view && !isEquipped ? &view->GetObject() : nullptr;
}

void TileDragHandler::PickUp() {
    startParent = GetObject().GetParent();
    startPosition = GetTransform().GetLocalPosition();
    startedInSlot = std::exchange(isEquipped, false);
    // `SetCarried` uses the group without a check, so it has to exist by then.
    GetObject().GetOrAddComponent<CanvasGroup>();
    SetCarried(true);
}

void TileDragHandler::PutDown(bool cancelled) {
    SetCarried(false);
    if (cancelled) isEquipped = startedInSlot;
    // A tile that got a new parent during the carry keeps the position it has there.
    if (GetObject().GetParent() == startParent) GetTransform().SetLocalPosition(startPosition);
}

// Pointers pass through a carried tile, to the slot below it.
void TileDragHandler::SetCarried(bool value) {
    isCarried = value;
    GetComponent<CanvasGroup>()->SetBlocksRaycasts(!value);
    if (const Ref<Canvas> canvas = GetComponent<Canvas>()) canvas->SetOverrideSorting(value);
}
