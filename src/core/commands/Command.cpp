/*
 * Takes a command from `Start`, at once or through a waiting routine, to `Execute` and on to
 * `Complete`. The owner is kept by its id and looked up again where it may have been destroyed
 * meanwhile.
 */
#include "core/commands/Command.h"

#include "engine/scene/World.h"

void Command::Start(const Object& owner) {
    if (inProgress) return;
    ownerId = owner.GetId();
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
    // The flag is cleared before the event is raised, so a listener can start the command again
    // and a second call does nothing.
    if (std::exchange(inProgress, false) && HasOwner()) onComplete.Raise(*this);
}

void Command::StartChild(Command& child) const {
    if (const Object* owner = ObjectTable::Find(ownerId)) child.Start(*owner);
}

bool Command::Survives(std::function<void()> action) {
    // Becomes null if the action destroys the command, and is tested before any member is touched.
    const Ref self(this);
    if (action) Guarded(nullptr, "A command", action);
    return self && HasOwner();
}

Routine Command::ExecuteAfterDelay() {
    co_await Seconds(delaySeconds);
    if (HasOwner()) Execute();
}
