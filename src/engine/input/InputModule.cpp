/*
 * Drives pointer and keyboard events from the frame's input. `Process` starts the input frame,
 * sends keystrokes to the selected object, takes each touch through `Press`, `Move` and `Release`,
 * and lets the mouse hover last. The `PointerEvent` kept for each finger carries its targets and
 * flags from step to step, and handlers may change them. Handlers can also change the selection or
 * close the gate, so both are read anew before each use.
 */
#include "engine/input/InputModule.h"

#include "engine/base/Clock.h"
#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "engine/input/PointerHandlers.h"
#include "engine/scene/World.h"

namespace {

constexpr double multiClickSeconds = 0.3;
constexpr double holdSeconds = 0.5;

double GetNow() {
    return World::GetClock().GetRealTime();
}

/// The nearer of the objects that handle presses and clicks.
Ref<SceneObject> FindPressTarget(Ref<SceneObject> hit) {
    const Ref<SceneObject> pressable = FindHandler<IPressHandler>(hit);
    const Ref<SceneObject> clickable = FindHandler<IClickHandler>(hit);
    // A button inside a pressable panel wins over the panel. If the pressable object is the inner
    // one, it wins, and a click handler further up gets nothing.
    return clickable && (!pressable || clickable->IsInside(*pressable)) ? clickable : pressable;
}

}  // namespace

double InputModule::TakenPress::GetAge() const {
    // Infinite before the first taken press, as `time` starts at minus infinity.
    return GetNow() - time;
}

InputModule& GetInputModule() {
    return WorldService<InputModule>();
}

bool InputModule::IsPointerDown(int pointerId) const {
    return std::ranges::any_of(fingers, [=](const Pointer& finger) { return finger.event.pointerId == pointerId; });
}

void InputModule::CancelClick(int pointerId) {
    for (Pointer& finger : fingers) {
        if (finger.event.pointerId == pointerId) finger.event.eligibleForClick = false;
    }
}

void InputModule::Select(Ref<SceneObject> object) {
    if (object == selected) return;
    // The selection changes before the old object hears of it, so `OnDeselect` already sees the
    // new one. If that handler selects something else, `object` is no longer selected and the next
    // line skips its `OnSelect`.
    SendEvent(std::exchange(selected, object), &ISelectHandler::OnDeselect);
    if (object == selected) SendEvent(object, &ISelectHandler::OnSelect);
}

void InputModule::Process() {
    Input& input = GetInput();
    // Has to come first: the keystrokes, touches and wheel read below are those it has just taken
    // over.
    input.BeginFrame();
    // The gate is asked before each step, because the step before may have closed it.
    for (const Keystroke& keystroke : input.GetKeystrokes()) {
        if (!IsBlocked()) SendEvent(selected, &ISelectHandler::OnKeystroke, keystroke);
    }
    for (const Touch& touch : input.GetTouches()) {
        if (!IsBlocked()) ProcessTouch(touch);
    }
    IsBlocked() ? Cancel() : ProcessMouse();
}

void InputModule::ProcessTouch(const Touch& touch) {
    if (touch.phase == TouchPhase::Began) return Press(touch);
    const auto finger = std::ranges::find(fingers, touch.fingerId, [](auto& each) { return each.event.pointerId; });
    // A finger that was ignored at its press, or cancelled by the gate, has no entry, so the rest
    // of its touch is dropped.
    if (finger == fingers.end()) return;

    PointerEvent& event = finger->event;
    event.position = touch.position;
    event.delta = touch.deltaPosition;
    event.cancelled = touch.phase == TouchPhase::Cancelled;
    // Refreshes `hit` before a release, which decides by it between click and drop. A cancelled
    // touch keeps its last one.
    if (!event.cancelled) Move(*finger);
    if (!touch.IsLifted()) return;
    // The finger is still listed here, so `IsPointerDown` is true for the handlers of its release.
    Release(*finger);
    fingers.erase(finger);
}

// While its button is down, the mouse hovers as a finger.
void InputModule::ProcessMouse() {
    const std::optional<Vec2> position = GetInput().GetMousePosition();
    if (!position || !fingers.empty()) return Hover(mouse, nullptr);
    PointerEvent& event = mouse.event;
    event.delta = *position - event.position;
    event.position = *position;
    event.wheel = GetInput().GetWheel();
    const uint64_t revision = World::GetRoot().GetRevision();
    const bool sceneChanged = std::exchange(revisionUnderMouse, revision) != revision;
    // Otherwise the hit of the last test stands, which spares a raycast in each frame of rest.
    if (sceneChanged || event.delta != Vec2(0)) event.hit = FindFrontHit(*position);
    Hover(mouse, event.hit);
    if (event.wheel != Vec2(0)) SendEvent(FindHandler<IWheelHandler>(event.hit), &IWheelHandler::OnWheel, event);
}

void InputModule::Press(const Touch& touch) {
    if (!allowMultiTouch && !fingers.empty()) return;
    Pointer& finger = fingers.emplace_back(Pointer{.pressTime = GetNow(), .owesUp = true});
    PointerEvent& event = finger.event;
    event.pointerId = touch.fingerId;
    event.position = event.pressPosition = touch.position;
    event.hit = FindFrontHit(touch.position);
    event.pressTarget = FindPressTarget(event.hit);
    event.dragTarget = FindHandler<IDragHandler>(event.hit);
    // Compares press targets, so it needs the one found above.
    CountClick(event);
    lastPressedName = event.pressTarget ? event.pressTarget->GetName() : "";
    if (event.pressTarget) lastTakenPress = {event.pressTarget, event.position, GetNow()};

    pressed.Raise(event);
    Select(FindHandler<ISelectHandler>(event.hit));
    // The finger takes over what the mouse hovered, so objects that stay under it hear neither an
    // exit nor a second enter.
    finger.hovered.swap(mouse.hovered);
    Hover(finger, event.hit);
    SendEvent(event.dragTarget, &IDragHandler::OnPotentialDrag, event);
    SendEvent(event.pressTarget, &IPressHandler::OnPointerDown, event);
}

void InputModule::CountClick(PointerEvent& event) {
    const bool repeats = event.pressTarget && event.pressTarget == lastPress.pressTarget;
    // Measured from the previous press, not the first: presses on one object at 0, 0.2 and 0.4
    // seconds count 1, 2, 3, and one at 0.9 starts again at 1.
    if (repeats && GetNow() - lastPressTime < multiClickSeconds) event.clickCount = lastPress.clickCount + 1;
    lastPress = event;
    lastPressTime = GetNow();
}

void InputModule::Move(Pointer& pointer) const {
    PointerEvent& event = pointer.event;
    event.hit = FindFrontHit(event.position);
    Hover(pointer, event.hit);

    // Measured from the press, so slow movement adds up to a drag too.
    const bool hasLeft = glm::distance(event.position, event.pressPosition) >= dragThreshold;
    if (hasLeft && !event.dragging && event.dragTarget) BeginDrag(pointer);
    // Also runs in the frame where the drag begins, with the `delta` that `BeginDrag` set: pressed
    // at x = 100 and now at 112, the first `OnDrag` gets the whole 12.
    if (event.dragging && event.delta != Vec2(0)) SendEvent(event.dragTarget, &IDragHandler::OnDrag, event);

    if (hasLeft) pointer.mayHold = false;
    if (!pointer.mayHold || GetNow() - pointer.pressTime < holdSeconds) return;
    // Cleared even when nothing handles holds, so the handler is looked up once per press. Only a
    // real hold target costs the press its click.
    pointer.mayHold = false;
    const Ref<SceneObject> holdTarget = FindHandler<IHoldHandler>(event.hit);
    if (holdTarget) event.eligibleForClick = false;
    SendEvent(holdTarget, &IHoldHandler::OnPointerHold, event);
}

void InputModule::Cancel() {
    // The list is emptied before any handler runs, so `IsPointerDown` is already false for them.
    for (Pointer& finger : std::exchange(fingers, {})) {
        finger.event.cancelled = true;
        Release(finger);
    }
    Hover(mouse, nullptr);
}

void InputModule::BeginDrag(Pointer& pointer) {
    PointerEvent& event = pointer.event;
    event.dragging = true;
    event.eligibleForClick = false;
    event.delta = event.position - event.pressPosition;
    SendEvent(event.dragTarget, &IDragHandler::OnBeginDrag, event);
    // Another object takes the finger over, so the press target hears its up now. When one object
    // has both roles, it hears it at the release.
    if (event.pressTarget != event.dragTarget) SendUp(pointer);
}

// Handlers hear in a fixed order: the up, then either drop and end of drag or the click, and the
// hover exits last. A cancelled drag skips the drop but still ends.
void InputModule::Release(Pointer& pointer) {
    PointerEvent& event = pointer.event;
    SendUp(pointer);
    if (event.dragging) {
        if (!event.cancelled) SendEvent(FindHandler<IDropHandler>(event.hit), &IDropHandler::OnDrop, event);
        SendEvent(event.dragTarget, &IDragHandler::OnEndDrag, event);
    } else if (event.eligibleForClick && !event.cancelled && FindPressTarget(event.hit) == event.pressTarget) {
        // `pressTarget` may be empty here, since a press and a release that both find no target
        // match as well.
        clicking.Raise(event);
        SendEvent(event.pressTarget, &IClickHandler::OnPointerClick, event);
    }
    Hover(pointer, nullptr);
}

void InputModule::SendUp(Pointer& pointer) {
    // Both `BeginDrag` and `Release` come here; the exchange lets only the first of them send the
    // event.
    if (!std::exchange(pointer.owesUp, false)) return;
    SendEvent(pointer.event.pressTarget, &IPressHandler::OnPointerUp, pointer.event);
}

void InputModule::Hover(Pointer& pointer, Ref<SceneObject> object) {
    // Keeps what the new object lies inside and sends the rest an exit. Going from a button to a
    // label in the same panel, the button exits, the panel stays and the label enters. An empty
    // `object` clears the list.
    std::erase_if(pointer.hovered, [&](Ref<SceneObject> hovered) {
        if (hovered && object && object->IsInside(*hovered)) return false;
        SendEvent(hovered, &IHoverHandler::OnPointerExit, pointer.event);
        return true;
    });
    for (auto handler = FindHandler<IHoverHandler>(object); handler;) {
        // Read before the event, because the handler might move or remove the object.
        const Ref<SceneObject> parent = handler->GetParent();
        if (std::ranges::find(pointer.hovered, handler) == pointer.hovered.end()) {
            pointer.hovered.push_back(handler);
            SendEvent(handler, &IHoverHandler::OnPointerEnter, pointer.event);
        }
        handler = FindHandler<IHoverHandler>(parent);
    }
}
