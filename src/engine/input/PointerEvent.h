#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/input/Keystroke.h"

class SceneObject;

/// One finger from its press to its release, or the hovering mouse. Places are screen points.
struct PointerEvent {
    static constexpr int mouseId = -1;

    int pointerId = 0;
    Vec2 position{0};
    /// Since the last frame; when a drag begins, since the press.
    Vec2 delta{0};
    Vec2 pressPosition{0};
    /// In notches; y is positive away from the player.
    Vec2 wheel{0};
    /// Counts presses that follow each other quickly on the same object.
    int clickCount = 1;
    bool dragging = false;
    /// The press ends without the player's wish: whoever hears of it puts things back and does nothing else.
    bool cancelled = false;
    /// A handler clears this to keep the release from being a click.
    bool eligibleForClick = true;
    /// The frontmost thing under the pointer.
    Ref<SceneObject> hit;
    Ref<SceneObject> pressTarget;
    Ref<SceneObject> dragTarget;
};

// A component hears of pointers by deriving from these. An event goes to the nearest object, from the one that was
// hit upwards, that has an enabled handler of its kind; all such handlers of that object get it.

class IPressHandler {
public:
    virtual void OnPointerDown(PointerEvent&) {}
    /// Follows every press, also when a drag takes the finger over or the press is cancelled.
    virtual void OnPointerUp(PointerEvent&) {}
};

class IClickHandler {
public:
    virtual void OnPointerClick(PointerEvent& event) = 0;
};

/// Hears once of a finger that rests for half a second. That press is no click.
class IHoldHandler {
public:
    virtual void OnPointerHold(PointerEvent& event) = 0;
};

/// Unlike the others, every handler above the hit object hears these.
class IHoverHandler {
public:
    virtual void OnPointerEnter(PointerEvent&) {}
    virtual void OnPointerExit(PointerEvent&) {}
};

class IDragHandler {
public:
    /// A finger came down that may begin to drag.
    virtual void OnPotentialDrag(PointerEvent&) {}
    virtual void OnBeginDrag(PointerEvent&) {}
    virtual void OnDrag(PointerEvent&) {}
    virtual void OnEndDrag(PointerEvent&) {}
};

/// Hears of a drag that ends over it, before the dragged object (`dragTarget`) does.
class IDropHandler {
public:
    virtual void OnDrop(PointerEvent& event) = 0;
};

class IWheelHandler {
public:
    virtual void OnWheel(PointerEvent& event) = 0;
};

/// Is selected by a press, until a press elsewhere, and gets the keyboard meanwhile.
class ISelectHandler {
public:
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
    virtual void OnKeystroke(const Keystroke&) {}
};
