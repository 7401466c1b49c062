/*
 * Sorts presses into taps, double taps and holds with two timed routines. A press starts the hold
 * timer and its release stops it. A click either counts at once or, with double taps allowed,
 * waits for a second one. A hold that doesn't repeat cancels the click of its own press, so one
 * press isn't told twice.
 */
#include "ui/framework/widgets/QelButton.h"

#include "engine/input/InputModule.h"
#include "engine/templates/Fields.h"

void QelButton::Describe(Fields& f) {
    Button::Describe(f);
    FIELDS(f, allowDoubleTap, allowHold, doubleTapTimeRange, holdTimeRange, repeatHoldTimeRange, onDoubleTap, onHold);
}
COMPONENT(QelButton);

void QelButton::ClearState() {
    awaitingSecondTap.Stop();
    awaitingHold.Stop();
    if (pressingPointer) GetInputModule().CancelClick(*pressingPointer);
}

void QelButton::OnDisable() {
    // Must come before the reset, since it needs the pointer id to cancel the click.
    ClearState();
    pressingPointer.reset();
    Button::OnDisable();
}

void QelButton::OnPointerDown(PointerEvent& event) {
    Button::OnPointerDown(event);
    pressingPointer = event.pointerId;
    awaitingHold.Stop();
    if (allowHold) awaitingHold = StartRoutine(AwaitHold());
}

void QelButton::OnPointerUp(PointerEvent& event) {
    pressingPointer.reset();
    awaitingHold.Stop();
    Button::OnPointerUp(event);
}

void QelButton::OnPointerClick(PointerEvent&) {
    if (!Accept()) return;
    if (!allowDoubleTap) return Click();
    // With the default 0.25 seconds, a second tap after 0.2 makes a double tap; after 0.3 the
    // first has already counted and a new wait begins.
    if (!awaitingSecondTap.IsActive()) {
        awaitingSecondTap = StartRoutine(AwaitSecondTap());
        return;
    }
    awaitingSecondTap.Stop();
    Tell(doubleTapped, onDoubleTap);
}

Routine QelButton::AwaitSecondTap() {
    co_await RealSeconds(doubleTapTimeRange);
    if (IsInteractable()) Click();
}

Routine QelButton::AwaitHold() {
    co_await RealSeconds(holdTimeRange);
    // While repeating, the click is not cancelled, so the release can still count as a tap.
    while (repeatHoldTimeRange > 0 && IsInteractable()) {
        FireHold();
        co_await RealSeconds(repeatHoldTimeRange);
    }
    ClearState();
    FireHold();
}

void QelButton::FireHold() {
    if (Accept()) Tell(held, onHold);
}

void QelButton::Tell(Event<>& event, const ActionCall& action) {
    event.Raise();
    // A listener may have destroyed this button.
    if (IsAlive()) action.Invoke(GetObject());
}

void MB_QelButton::Describe(Fields& f) {
    QelButton::Describe(f);
    FIELDS(f, ignoreSwipeClick, nonClickDistance);
}
COMPONENT(MB_QelButton);

void MB_QelButton::OnPointerClick(PointerEvent& event) {
    // Compares only the start and end points: a move of (12, 16) is exactly 20 and still a tap by
    // default.
    if (ignoreSwipeClick && glm::distance(event.position, event.pressPosition) > nonClickDistance) return;
    QelButton::OnPointerClick(event);
}
