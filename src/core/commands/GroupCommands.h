#pragma once

#include <memory>
#include <vector>

#include "core/commands/Command.h"

/// A command that is made of others, which it owns. Skipping it skips every one of them in order, also those that
/// are done: they must bear being run twice.
class CommandGroup : public Command {
public:
    /// Refused while the group is in progress.
    bool Add(std::unique_ptr<Command> command);
    /// Makes the command and gives it back, to be filled in turn if it is a group. Throws while in progress.
    template <std::derived_from<Command> Kind, class... Args>
    Kind& Add(Args&&... arguments) {
        auto command = std::make_unique<Kind>(std::forward<Args>(arguments)...);
        Kind& added = *command;
        if (!Add(std::move(command))) throw std::logic_error("A command was added to a group in progress");
        return added;
    }
    size_t GetCount() const { return commands.size(); }

    void SkipToEnd() override;
    void Stop() override;

protected:
    using Command::Command;

    void StartChildAt(size_t position);
    /// Whether the child at `position` is one that the group is waiting for.
    virtual bool IsAwaited(size_t position) const = 0;
    /// Called at the start, and after each completion but the last.
    virtual void StartChildren() = 0;
    size_t GetCompleteCount() const { return completeCount; }

private:
    void Execute() override;
    void OnSubcommandComplete(Command& child);
    void GoOn();

    std::vector<std::unique_ptr<Command>> commands;
    size_t completeCount = 0;
};

/// Runs its commands one after another. Steps that take no time follow each other within one call.
class SerialCommand : public CommandGroup {
public:
    explicit SerialCommand(float delaySeconds = 0) : CommandGroup(delaySeconds) {}

private:
    bool IsAwaited(size_t position) const override { return position == GetCompleteCount(); }
    void StartChildren() override { StartChildAt(GetCompleteCount()); }
};

/// Starts all its commands together and completes after the last of them.
class ParallelCommand : public CommandGroup {
public:
    explicit ParallelCommand(float delaySeconds = 0) : CommandGroup(delaySeconds) {}

private:
    bool IsAwaited(size_t) const override { return true; }
    void StartChildren() override;
};

/// Runs one of two commands, as `condition` says when it is started. Either may be missing.
class ConditionalCommand : public Command {
public:
    ConditionalCommand(std::function<bool()> condition, std::unique_ptr<Command> onPass,
                       std::unique_ptr<Command> onFail = {})
        : condition(std::move(condition)), onPass(std::move(onPass)), onFail(std::move(onFail)) {}

    void SkipToEnd() override;
    void Stop() override;

private:
    void Execute() override;
    void OnSubcommandComplete(Command& child);
    /// A condition that throws is logged and counts as false.
    Command* Choose() const;

    std::function<bool()> condition;
    std::unique_ptr<Command> onPass;
    std::unique_ptr<Command> onFail;
    Command* activeCommand = nullptr;
};
