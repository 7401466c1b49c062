#pragma once

#include "engine/routines/Scheduler.h"
#include "engine/routines/Waits.h"
#include "engine/scene/SceneObject.h"

class Fields;

/// A piece of behaviour on a scene object. It overrides only the hooks that it needs, in public. Its constructor
/// only gives the fields their defaults; work begins in `OnCreate`, when the template's values are in.
class Component : public Object {
public:
    /// A class hides this with its own value to have its hooks run earlier (less) or later.
    static constexpr int executionOrder = 0;

    /// Names the template fields and actions. These fields are also all that a clone inherits.
    virtual void Describe(Fields& f);

    /// Once, active or not, inside the call that puts it into the scene. The whole copy exists by then.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    /// Once, at the beginning of the first frame in which it is active and enabled.
    virtual void OnFirstFrame() {}
    virtual void OnPhysicsStep() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    /// Also inside `Destroy`, while Refs still read.
    virtual void OnDisable() {}
    /// At the end of the frame in which it was destroyed; Refs to it and to its object read empty.
    virtual void OnRemove() {}

    /// The size or the pivot of the object's rectangle changed.
    virtual void OnRectChanged() {}
    /// A child came, went, changed its place among its siblings, or was switched on or off.
    virtual void OnChildrenChanged() {}
    /// The object or one above it got another parent.
    virtual void OnParentChanged() {}
    virtual void OnSceneLoaded() {}
    virtual void OnProgramPaused() {}
    virtual void OnProgramResumed() {}
    virtual void OnProgramQuitting() {}

    SceneObject& GetObject() const { return *object; }
    Transform& GetTransform() const { return object->GetTransform(); }
    RectTransform& GetRect() const { return object->GetRect(); }
    const ComponentClass& GetClass() const { return *componentClass; }
    std::string GetLogName() const override;

    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool shouldBeEnabled);
    /// True from `OnEnable` to `OnDisable`.
    bool IsActiveAndEnabled() const { return isRunning; }

    /// Runs `routine` at once up to its first wait. It ends when the component is destroyed or its object is
    /// switched off; on an object that is off it does not start.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines() { routines.EndAll(RoutineState::Stopped); }
    /// Calls `action` after so much game time, unless the component is destroyed or the handle stopped before.
    RoutineHandle CallLater(double seconds, std::function<void()> action);

    template <class T>
    Found<T> GetComponent() const {
        return object->GetComponent<T>();
    }
    template <class T>
    Found<T> GetComponentInChildren(Inactive inactive = Inactive::Include) const {
        return object->GetComponentInChildren<T>(inactive);
    }
    template <class T>
    Found<T> GetComponentInParents() const {
        return object->GetComponentInParents<T>();
    }

private:
    friend class Lifecycle;

    enum class Stage : uint8_t { Dormant, Listed, Created, AwaitsFirstFrame, HadFirstFrame, Removed };

    Routine CallAfter(double seconds, std::function<void()> action);

    bool isRunning = false;
    bool enabled = true;
    bool isBeingDestroyed = false;
    Stage stage = Stage::Dormant;
    SceneObject* object = nullptr;
    const ComponentClass* componentClass = nullptr;
    RoutineGroup routines;
};
