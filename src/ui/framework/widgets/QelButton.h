#pragma once

#include <optional>

#include "engine/widgets/Button.h"

/// A button that tells a tap from a double tap and from a hold, which may repeat. It counts in real time, so it also
/// answers while the game is paused. Code may forward the pointer events of another object to it.
class QelButton : public Button {
public:
    /// A tap then waits for a second one before it counts.
    bool allowDoubleTap = true;
    bool allowHold = true;
    float doubleTapTimeRange = 0.25f;
    float holdTimeRange = 0.5f;
    /// Above 0, a hold repeats at this interval and its release is still a tap.
    float repeatHoldTimeRange = 0;
    /// In a template: `onDoubleTap`.
    Event<> doubleTapped;
    /// In a template: `onHold`.
    Event<> held;

    void Describe(Fields& f) override;

    /// Forgets a tap that waits for its second, and makes the present press neither a hold nor a tap.
    void ClearState();

    void OnDisable() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

private:
    Routine AwaitSecondTap();
    Routine AwaitHold();
    void FireHold();
    void Tell(Event<>& event, const ActionCall& action);

    ActionCall onDoubleTap;
    ActionCall onHold;

    std::optional<int> pressingPointer;
    RoutineHandle awaitingSecondTap;
    RoutineHandle awaitingHold;
};

/// A `QelButton` for what is also swiped over: a finger that has travelled is no tap.
class MB_QelButton : public QelButton {
public:
    void Describe(Fields& f) override;
    void OnPointerClick(PointerEvent& event) override;

private:
    bool ignoreSwipeClick = true;
    float nonClickDistance = 20;
};
