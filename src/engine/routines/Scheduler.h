#pragma once

#include <optional>
#include <vector>

#include "engine/routines/Routine.h"

class Clock;

/// Runs routines on a clock that its owner advances. The world has one; rules that need no scene may have their own.
/// Routines get their turn in the order in which they were started, so every run is repeatable.
class Scheduler {
public:
    enum class Moment { Frame, PhysicsStep, EndOfFrame };

    explicit Scheduler(const Clock& clock) : clock(clock) {}
    Scheduler(const Scheduler&) = delete;
    Scheduler& operator=(const Scheduler&) = delete;
    ~Scheduler() { StopAll(); }

    /// Runs `routine` at once up to its first wait.
    RoutineHandle Start(Routine routine);
    /// Gives one turn to each routine whose wait is over, and tells whether there was any.
    bool Resume(Moment moment = Moment::Frame);
    void StopAll();

    bool IsIdle() const;
    /// The earliest game time at which a `Seconds` wait ends.
    std::optional<double> GetNextWakeTime() const;

private:
    friend class RoutineGroup;

    std::shared_ptr<RoutineTask> Add(Routine routine);

    const Clock& clock;
    std::vector<std::shared_ptr<RoutineTask>> tasks;
    int resumeDepth = 0;
};

/// The routines of one owner, so that they can be ended together. They end with the group.
class RoutineGroup {
public:
    RoutineGroup() = default;
    RoutineGroup(const RoutineGroup&) = delete;
    RoutineGroup& operator=(const RoutineGroup&) = delete;
    ~RoutineGroup() { EndAll(RoutineState::OwnerGone); }

    RoutineHandle Start(Scheduler& scheduler, Routine routine);
    void EndAll(RoutineState how);

private:
    std::vector<std::shared_ptr<RoutineTask>> tasks;
};
