#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "engine/routines/Scheduler.h"

/// One started routine: the stack of its nested frames and what the innermost waits for. Only the routines
/// folder uses it. Frames are resumed one at a time from a loop, so deep nesting costs no machine stack.
class RoutineTask : public std::enable_shared_from_this<RoutineTask> {
public:
    RoutineTask(Routine routine, const Clock& clock);

    RoutineState GetState() const { return state; }
    bool IsActive() const { return state == RoutineState::Active; }
    std::optional<double> GetWakeTime() const;

    /// Runs up to the first wait.
    void Start();
    bool ResumeIfDue(Scheduler::Moment moment);
    void End(RoutineState how);
    /// Ends the frames whose object is gone and all inside them; their caller goes on at the next turn.
    void DropEndedFrames();

    void Push(Routine routine);
    void BeginWait(Wait& next);
    void AddWaiter(RoutineTask& waiter) { waiters.push_back(waiter.weak_from_this()); }
    void SetError(std::exception_ptr exception) { error = std::move(exception); }
    void RethrowError();

private:
    void Run();
    void Step();
    void Pop();
    void Unwind();
    bool GoesOnAtOnce();
    bool IsDue(Scheduler::Moment moment);
    bool PollWait();
    void WarnOfLongWait();
    void Announce();
    std::vector<std::shared_ptr<RoutineTask>> GetWaiters() const;
    bool IsWaitingFor(const RoutineTask& other) const;
    const RoutineHandle::End& GetEndWait() const { return static_cast<const RoutineHandle::End&>(*wait); }

    Wait::Kind waitKind = Wait::Kind::Nothing;
    RoutineState state = RoutineState::Active;
    double due = 0;  // a frame, a time or a real time; for a condition or routine, when the log hears of the wait
    const Clock& clock;
    RoutineFrame* top = nullptr;
    Wait* wait = nullptr;
    bool isBusy = false;  // a frame is running or being destroyed, so the stack must be left alone
    bool hasEndedFrames = false;
    const char* name;
    ObjectId object;
    std::exception_ptr error;
    std::vector<std::weak_ptr<RoutineTask>> waiters;
};
