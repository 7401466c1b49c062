#include "core/commands/Command.h"

#include "engine/scene/World.h"

void Command::Start() {
    if (inProgress) return;
    inProgress = true;
    if (delaySeconds > 0) {
        waitRoutine = World::StartRoutine(ExecuteAfterDelay());
    } else {
        Execute();
    }
}

void Command::SkipToEnd() {
    SkipWait();
    Execute();
}

void Command::Complete() {
    if (std::exchange(inProgress, false)) onComplete.Raise(*this);
}

bool Command::Survives(std::function<void()> action) {
    const Ref self(this);
    if (action) Guarded(nullptr, "A command", action);
    return static_cast<bool>(self);
}

Routine Command::ExecuteAfterDelay() {
    co_await Seconds(delaySeconds);
    Execute();
}
