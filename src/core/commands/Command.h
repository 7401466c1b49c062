#pragma once

#include "engine/base/Event.h"
#include "engine/routines/Routine.h"

/// One step of a presentation: it is started, may wait a delay of game time, does its work and completes. It can be
/// skipped to its end or stopped, started again once it has completed, and it ends silently when it or its owner is
/// destroyed.
class Command : public Object {
public:
    Event<Command&> onComplete;

    Command(const Command&) = delete;
    Command& operator=(const Command&) = delete;

    /// From `Start` until it completes. A stopped command stays in progress until it is skipped.
    bool IsInProgress() const { return inProgress; }

    /// Ignored while in progress. Once `owner` is gone, no further step runs and nothing completes.
    void Start(const Object& owner);
    /// Does the work at once, whatever the state: also again, for a command that has completed.
    virtual void SkipToEnd();
    virtual void Stop() { SkipWait(); }

protected:
    explicit Command(float delaySeconds = 0) : delaySeconds(delaySeconds) {}

    /// The work. It ends in `Complete`, at once or later.
    virtual void Execute() = 0;
    /// Ignored unless in progress. A listener may start the command again, or destroy it.
    void Complete();
    void SkipWait() { waitRoutine.Stop(); }
    /// Starts `child` for this command's owner.
    void StartChild(Command& child) const;
    /// Runs code from outside, which may fail or destroy this command or its owner, and tells whether both still live.
    [[nodiscard]] bool Survives(std::function<void()> action);

private:
    Routine ExecuteAfterDelay();
    bool HasOwner() const { return ObjectTable::Find(ownerId) != nullptr; }

    float delaySeconds;
    /// The command itself, until it is started.
    ObjectId ownerId = GetId();
    bool inProgress = false;
    RoutineHandle waitRoutine;
};
