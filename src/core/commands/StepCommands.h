#pragma once

#include "core/commands/Command.h"
#include "engine/base/Completion.h"
#include "engine/base/Ref.h"

/// Runs an action. If that throws, it is logged and the command completes all the same.
class ActionCommand : public Command {
public:
    explicit ActionCommand(std::function<void()> action) : ActionCommand(0, std::move(action)) {}
    ActionCommand(float delaySeconds, std::function<void()> action)
        : Command(delaySeconds), action(std::move(action)) {}

private:
    void Execute() override;

    std::function<void()> action;
};

/// Only takes time.
class WaitCommand : public Command {
public:
    explicit WaitCommand(float seconds) : Command(seconds) {}

private:
    void Execute() override { Complete(); }
};

/// Runs a routine to its end. When skipped, `onSkipToEnd` takes the routine's place; without one the routine runs
/// on by itself.
class RoutineCommand : public Command {
public:
    using Factory = std::function<Routine()>;

    explicit RoutineCommand(Factory createRoutine, std::function<void()> onSkipToEnd = {})
        : RoutineCommand(0, std::move(createRoutine), std::move(onSkipToEnd)) {}
    RoutineCommand(float delaySeconds, Factory createRoutine, std::function<void()> onSkipToEnd = {})
        : Command(delaySeconds), createRoutine(std::move(createRoutine)), onSkipToEnd(std::move(onSkipToEnd)) {}

    void SkipToEnd() override;
    void Stop() override;

private:
    void Execute() override;
    Routine Run(int run);

    Factory createRoutine;
    std::function<void()> onSkipToEnd;
    RoutineHandle running;
    /// Only the latest run may complete the command.
    int runCount = 0;
};

/// What a `UITweenCommand` needs of a set of tweens. It is implemented by an `Object`.
class ITweenSet {
public:
    /// Plays with its sounds.
    virtual void PlayTweens(Completion finished) = 0;
    virtual void ForceTweensToEnd() = 0;
    virtual void StopAndResetTweens() = 0;

protected:
    ~ITweenSet() = default;
};

/// Plays a set of tweens. It also completes when the set is missing, or destroyed on the way.
class UITweenCommand : public Command {
public:
    template <std::derived_from<ITweenSet> Tweens>
    explicit UITweenCommand(Ref<Tweens> tweens) : UITweenCommand(0, tweens) {}
    template <std::derived_from<ITweenSet> Tweens>
    UITweenCommand(float delaySeconds, Ref<Tweens> tweens) : Command(delaySeconds), tweens(tweens) {}

    void SkipToEnd() override;
    void Stop() override;

private:
    void Execute() override;
    ITweenSet* FindTweens() const { return dynamic_cast<ITweenSet*>(tweens.Get()); }

    Ref<Object> tweens;
    /// Only the latest play may complete the command, and none after a stop.
    int playCount = 0;
};

/// Waits until the callback that it hands to `subscribe` is called, or completes at once if `subscribe` throws.
class WaitForEventCommand : public Command {
public:
    using Subscription = std::function<void(Callback<> trigger)>;

    WaitForEventCommand(Subscription subscribe, Subscription unsubscribe)
        : subscribe(std::move(subscribe)), unsubscribe(std::move(unsubscribe)) {}

    void SkipToEnd() override;
    void Stop() override;

private:
    void Execute() override;
    Callback<> GetTrigger() { return {this, &WaitForEventCommand::SkipToEnd}; }

    Subscription subscribe;
    Subscription unsubscribe;
};
