/*
 * Runs commands that contain others. A group listens to a child before starting it and counts the
 * completions; `GoOn` then either completes the group or calls `StartChildren`. The serial kind
 * starts the child whose position equals the count, the parallel kind starts all of them while the
 * count is 0. A conditional command picks one child and completes along with it.
 */
#include "core/commands/GroupCommands.h"

#include "engine/base/Ref.h"

bool CommandGroup::Add(std::unique_ptr<Command> command) {
    if (IsInProgress()) return false;
    commands.push_back(std::move(command));
    return true;
}

void CommandGroup::SkipToEnd() {
    SkipWait();
    // Otherwise each skipped child would report here, and `GoOn` would start others in the midst
    // of skipping.
    for (const auto& child : commands) child->onComplete.Disconnect(this);
    for (size_t position = 0; position < GetCount(); ++position) {
        if (!Survives([&] { commands[position]->SkipToEnd(); })) return;
    }
    Complete();
}

void CommandGroup::Stop() {
    if (!IsInProgress()) return;
    SkipWait();
    for (size_t position = 0; position < GetCount(); ++position) {
        commands[position]->onComplete.Disconnect(this);
        // After one completion, a serial group stops only the child at position 1, while a
        // parallel group stops them all.
        if (IsAwaited(position)) commands[position]->Stop();
    }
}

void CommandGroup::StartChildAt(size_t position) {
    commands[position]->onComplete.Connect(this, &CommandGroup::OnSubcommandComplete);
    StartChild(*commands[position]);
}

void CommandGroup::Execute() {
    completeCount = 0;
    GoOn();
}

void CommandGroup::OnSubcommandComplete(Command& child) {
    child.onComplete.Disconnect(this);
    ++completeCount;
    GoOn();
}

void CommandGroup::GoOn() {
    // An empty group completes at once, as 0 equals 0.
    if (completeCount == GetCount()) return Complete();
    StartChildren();
}

void ParallelCommand::StartChildren() {
    // A child that completes within the loop below leads back here through `GoOn`, and must not
    // start the others a second time.
    if (GetCompleteCount() > 0) return;
    const Ref self(this);
    // A child's completion can end the group, and a listener may then destroy it, so both are
    // tested before each start.
    for (size_t position = 0; self && IsInProgress() && position < GetCount(); ++position) StartChildAt(position);
}

Command* ConditionalCommand::Choose() const {
    bool passes = false;
    Guarded(nullptr, "A command's condition", [&] { passes = condition(); });
    return passes ? onPass.get() : onFail.get();
}

void ConditionalCommand::Execute() {
    activeCommand = Choose();
    if (!activeCommand) return Complete();
    activeCommand->onComplete.Connect(this, &ConditionalCommand::OnSubcommandComplete);
    StartChild(*activeCommand);
}

void ConditionalCommand::OnSubcommandComplete(Command& child) {
    child.onComplete.Disconnect(this);
    activeCommand = nullptr;
    Complete();
}

void ConditionalCommand::SkipToEnd() {
    // The child's completion arrives in `OnSubcommandComplete`, which completes this command too.
    if (activeCommand) return activeCommand->SkipToEnd();
    Command* chosen = Choose();
    if (!chosen || Survives([chosen] { chosen->SkipToEnd(); })) Complete();
}

void ConditionalCommand::Stop() {
    if (activeCommand) activeCommand->Stop();
}
