#pragma once

#include <functional>
#include <limits>
#include <list>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/input/PointerEvent.h"

struct Touch;

/// Turns each frame's raw `Input` into events for the objects under the pointers, and keystrokes for the selected one.
class InputModule {
public:
    /// A press that a widget took.
    struct TakenPress {
        Ref<SceneObject> target;
        Vec2 position{0};
        double time = -std::numeric_limits<double>::infinity();

        double GetAge() const;
    };

    /// How far a finger moves, in screen units, before it drags.
    float dragThreshold = 10;
    /// Otherwise a finger that comes down beside another is ignored until it lifts.
    bool allowMultiTouch = false;
    /// The game's gate. While it says true, nothing gets any event, and presses in progress are cancelled.
    std::function<bool()> isBlocked;
    /// Before the handlers hear of it, also when nothing was hit.
    Event<const PointerEvent&> pressed;
    /// Before the press target hears of its click.
    Event<const PointerEvent&> clicking;

    bool IsBlocked() const { return isBlocked && isBlocked(); }
    /// The name of the object that took the last press; empty when none did.
    const std::string& GetLastPressedName() const { return lastPressedName; }
    const TakenPress& GetLastTakenPress() const { return lastTakenPress; }
    bool IsPointerDown(int pointerId) const;
    /// The finger's release will be no click.
    void CancelClick(int pointerId);

    Ref<SceneObject> GetSelected() const { return selected; }
    /// Empty for none.
    void Select(Ref<SceneObject> object);

    /// The frame's first step.
    void Process();

private:
    struct Pointer {
        PointerEvent event;
        double pressTime = 0;
        /// The press target has not heard of the press's end yet.
        bool owesUp = false;
        bool mayHold = true;
        std::vector<Ref<SceneObject>> hovered;
    };

    void ProcessTouch(const Touch& touch);
    void ProcessMouse();
    void Press(const Touch& touch);
    void CountClick(PointerEvent& event);
    void Move(Pointer& pointer) const;
    void Cancel();
    static void BeginDrag(Pointer& pointer);
    void Release(Pointer& pointer);
    static void SendUp(Pointer& pointer);
    static void Hover(Pointer& pointer, Ref<SceneObject> object);

    std::list<Pointer> fingers;
    Pointer mouse{.event{.pointerId = PointerEvent::mouseId}};
    /// A mouse that rests over a still scene is not tested again.
    uint64_t revisionUnderMouse = 0;
    Ref<SceneObject> selected;
    std::string lastPressedName;
    TakenPress lastTakenPress;
    PointerEvent lastPress;
    double lastPressTime = 0;
};

InputModule& GetInputModule();
