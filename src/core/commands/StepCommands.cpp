/*
 * Holds the single steps of a presentation: an action, a routine, a set of tweens and a wait for
 * an event. They end in `Complete`, which does nothing for a command that is not in progress. The
 * routine and tween steps number their runs, so that the late end of an earlier run cannot
 * complete a newer one.
 */
#include "core/commands/StepCommands.h"

#include "engine/scene/World.h"

void ActionCommand::Execute() {
    if (Survives(action)) Complete();
}

void RoutineCommand::SkipToEnd() {
    const Ref self(this);
    SkipWait();
    if (onSkipToEnd) {
        // Stopped first, so that the routine does not go on beside its replacement.
        running.Stop();
        if (!Survives(onSkipToEnd)) return;
    } else if (runCount == 0) {
        // Only a routine that has never run is started here, and its end is not waited for.
        Execute();
    }
    if (self) Complete();
}

void RoutineCommand::Stop() {
    SkipWait();
    running.Stop();
}

void RoutineCommand::Execute() {
    const Ref self(this);
    const int run = ++runCount;
    const RoutineHandle started = World::StartRoutine(Run(run));
    // A routine without a wait has completed the command by now, and a listener may have started it again.
    if (self && run == runCount) running = started;
}

Routine RoutineCommand::Run(int run) {
    try {
        co_await createRoutine();
    } catch (...) {
        LogFailure(this, "The routine");
    }
    // If the command is started twice, the first run holds 1 while `runCount` is 2, and its end is
    // ignored.
    if (run == runCount) Complete();
}

void UITweenCommand::Execute() {
    ITweenSet* set = FindTweens();
    if (!set) return Complete();
    // If playing throws, the completion is dropped, which completes the command as well.
    Completion finished(this, [this, play = ++playCount](Outcome) {
        if (play == playCount) Complete();
    });
    Guarded(nullptr, "A command's tweens", [&] { set->PlayTweens(std::move(finished)); });
}

void UITweenCommand::SkipToEnd() {
    SkipWait();
    // Outdates the completion of a play under way, so that ending it below does not complete the
    // command early.
    ++playCount;
    const bool lives = Survives([set = FindTweens()] {
        if (!set) return;
        // The tweens may not have been started yet, so they are played before they are forced to
        // their end.
        set->PlayTweens({});
        set->ForceTweensToEnd();
    });
    if (lives) Complete();
}

void UITweenCommand::Stop() {
    SkipWait();
    ++playCount;
    if (ITweenSet* set = FindTweens()) set->StopAndResetTweens();
}

void WaitForEventCommand::Execute() {
    bool isSubscribed = false;
    const bool lives = Survives([&] {
        subscribe(GetTrigger());
        isSubscribed = true;
    });
    // If `subscribe` threw, nothing would ever call the trigger, so the command completes here.
    if (lives && !isSubscribed) Complete();
}

void WaitForEventCommand::Stop() {
    Guarded(nullptr, "A command", [this] { unsubscribe(GetTrigger()); });
}

// This is also the trigger, so the event and a skip take the same path: unsubscribe, then
// complete.
void WaitForEventCommand::SkipToEnd() {
    Stop();
    Complete();
}
