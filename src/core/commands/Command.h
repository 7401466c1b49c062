#pragma once

#include "engine/base/Event.h"
#include "engine/routines/Routine.h"

/// One step of a presentation: it is started, may wait a delay of game time, does its work and completes. It can be
/// skipped to its end or stopped, started again once it has completed, and it ends silently when it is destroyed.
class Command : public Object {
public:
    Event<Command&> onComplete;

    Command(const Command&) = delete;
    Command& operator=(const Command&) = delete;

    /// From `Start` until it completes. A stopped command stays in progress until it is skipped.
    bool IsInProgress() const { return inProgress; }

    /// Ignored while in progress.
    void Start();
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
    /// Runs code from outside, which may fail or destroy this command, and tells whether the command still lives.
    [[nodiscard]] bool Survives(std::function<void()> action);

private:
    Routine ExecuteAfterDelay();

    float delaySeconds;
    bool inProgress = false;
    RoutineHandle waitRoutine;
};
