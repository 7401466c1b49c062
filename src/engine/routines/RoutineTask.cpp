/*
 * Drives one routine as a stack of coroutine frames. Run resumes the innermost frame through Step
 * until it really has to wait; nested calls and finished callees go on in the same loop.
 * ResumeIfDue checks the clock or polls the wait, then runs on. While isBusy is set, End and
 * DropEndedFrames only leave a mark, and Unwind clears the stack once the running code has
 * returned. When the task is over, Unwind also tells the waiters through Announce.
 */
#include "engine/routines/RoutineTask.h"

#include <limits>

#include "engine/base/Clock.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"

namespace {

constexpr double longWaitSeconds = 10;
constexpr double timeTolerance = 1e-6;  // 0.3f seconds are over after eighteen frames of 1/60, not nineteen

}  // namespace

RoutineTask::RoutineTask(Routine routine, const Clock& clock)
    : clock(clock), name(routine.frame->name), object(routine.frame->object) {
    // This must come after the name and object are read, because it takes the frame out of
    // `routine`.
    Push(std::move(routine));
}

std::optional<double> RoutineTask::GetWakeTime() const {
    if (waitKind == Wait::Kind::Time) return due;
    return std::nullopt;
}

void RoutineTask::Start() {
    if (hasEndedFrames) return Unwind();
    Run();
}

bool RoutineTask::ResumeIfDue(Scheduler::Moment moment) {
    // Polling a condition in IsDue may stop this task, so its state is asked for a second time.
    if (!IsActive() || isBusy || !IsDue(moment) || !IsActive()) return false;
    Run();
    if (IsActive()) return true;
    for (const auto& waiter : GetWaiters()) {
        // Gives waiters their turn now, even those that the scheduler has already passed. One on
        // another clock is left to its own scheduler.
        if (&waiter->clock == &clock) waiter->ResumeIfDue(Scheduler::Moment::Frame);
    }
    return true;
}

void RoutineTask::End(RoutineState how) {
    if (!IsActive()) return;
    state = how;
    if (!isBusy) Unwind();
}

void RoutineTask::DropEndedFrames() {
    hasEndedFrames = true;
    if (!isBusy) Unwind();
}

void RoutineTask::Push(Routine routine) {
    RoutineFrame* frame = std::exchange(routine.frame, nullptr);
    frame->task = this;
    frame->caller = std::exchange(top, frame);
    hasEndedFrames |= frame->objectEnded;
}

void RoutineTask::BeginWait(Wait& next) {
    wait = &next;
    waitKind = next.kind;
    switch (waitKind) {
    case Wait::Kind::Frame: due = static_cast<double>(clock.GetFrame() + 1); break;
    case Wait::Kind::Time: due = clock.GetTime() + next.seconds; break;
    case Wait::Kind::RealTime: due = clock.GetRealTime() + next.seconds; break;
    default: due = clock.GetRealTime() + longWaitSeconds;
    }
}

void RoutineTask::RethrowError() {
    // Taken out of the task, so that a caller which catches it goes on without an error.
    if (error) std::rethrow_exception(std::exchange(error, nullptr));
}

void RoutineTask::Run() {
    do {
        Step();
        if (!IsActive() || hasEndedFrames) Unwind();
    } while (IsActive() && GoesOnAtOnce() && IsActive());
}

void RoutineTask::Step() {
    isBusy = true;
    waitKind = Wait::Kind::Nothing;
    // Kept in a local, because the frame may push a callee, and `top` then no longer names the one
    // that was resumed.
    const auto coroutine = top->GetCoroutine();
    coroutine.resume();
    if (coroutine.done()) Pop();
    isBusy = false;
    if (!top && IsActive()) state = error ? RoutineState::Failed : RoutineState::Finished;
}

void RoutineTask::Pop() {
    waitKind = Wait::Kind::Nothing;
    std::exchange(top, top->caller)->GetCoroutine().destroy();
}

// Destroying a frame runs destructors, which may in turn stop this task or destroy further objects.
void RoutineTask::Unwind() {
    const auto keptAlive = shared_from_this();
    isBusy = true;
    while (IsActive() && std::exchange(hasEndedFrames, false)) {
        RoutineFrame* survivor = top;
        for (RoutineFrame* frame = top; frame; frame = frame->caller) {
            // The loop runs on to find the outermost ended frame. If A calls B, B calls C and B
            // has lost its object, C and B go and A survives.
            if (frame->objectEnded) survivor = frame->caller;
        }
        while (top != survivor) Pop();
        if (!top && IsActive()) state = RoutineState::OwnerGone;
    }
    while (!IsActive() && top) Pop();
    isBusy = false;
    if (!IsActive()) Announce();
}

bool RoutineTask::GoesOnAtOnce() {
    if (waitKind == Wait::Kind::Nothing) return true;
    return (waitKind == Wait::Kind::Condition || waitKind == Wait::Kind::Routine) && PollWait();
}

bool RoutineTask::IsDue(Scheduler::Moment moment) {
    if (moment == Scheduler::Moment::PhysicsStep) return waitKind == Wait::Kind::PhysicsStep;
    if (moment == Scheduler::Moment::EndOfFrame) return waitKind == Wait::Kind::EndOfFrame;
    switch (waitKind) {
    case Wait::Kind::Nothing: return true;
    case Wait::Kind::Frame: return static_cast<double>(clock.GetFrame()) >= due;
    case Wait::Kind::Time: return clock.GetTime() + timeTolerance >= due;
    case Wait::Kind::RealTime: return clock.GetRealTime() + timeTolerance >= due;
    case Wait::Kind::Condition:
    case Wait::Kind::Routine: WarnOfLongWait(); return PollWait();
    default: return false;
    }
}

// The condition lies in the innermost frame, and asking it may stop this very task.
bool RoutineTask::PollWait() {
    // A condition that throws counts as over, so the routine is resumed and gets the exception at
    // its co_await.
    bool isOver = true;
    isBusy = true;
    try {
        isOver = wait->IsOver();
    } catch (...) {
        error = std::current_exception();
    }
    isBusy = false;
    if (!IsActive() || hasEndedFrames) {
        // `wait` lay in a frame that may be gone after this, so the code below must not be
        // reached.
        Unwind();
        return true;
    }
    if (!isOver) return false;
    if (waitKind != Wait::Kind::Routine) return true;

    const RoutineHandle::End& end = GetEndWait();
    const RoutineState fate = end.sharesFate ? end.awaited.GetState() : RoutineState::Finished;
    // Copied, not moved, as several waiters may need it. If the awaited routine ended as
    // OwnerGone, the waiter simply goes on.
    if (fate == RoutineState::Failed) error = end.GetAwaited()->error;
    if (fate == RoutineState::Stopped) End(RoutineState::Stopped);
    return true;
}

// A routine that waits for another one says nothing: the other one does, if it is stuck.
void RoutineTask::WarnOfLongWait() {
    if (waitKind != Wait::Kind::Condition || clock.GetRealTime() < due) return;
    // Keeps the warning to one for each wait.
    due = std::numeric_limits<double>::infinity();
    Log::Warning("Routine {} has waited {} s for what {}:{} asks", top->name, longWaitSeconds, wait->file, wait->line);
}

void RoutineTask::Announce() {
    bool failureIsPassedOn = false;
    for (const auto& waiter : GetWaiters()) {
        // Checked again, as ending one waiter runs destructors that may change the others.
        if (!waiter->IsWaitingFor(*this) || !waiter->GetEndWait().sharesFate) continue;
        if (state == RoutineState::Stopped) waiter->End(RoutineState::Stopped);
        // The waiter takes over the error when it is resumed, so the log does not hear of it here.
        failureIsPassedOn = state == RoutineState::Failed;
    }
    if (error && !failureIsPassedOn) {
        LogFailure(ObjectTable::Find(object), fmt::format("Routine {}", name), error);
    }
}

std::vector<std::shared_ptr<RoutineTask>> RoutineTask::GetWaiters() const {
    std::vector<std::shared_ptr<RoutineTask>> stillWaiting;
    for (const auto& weak : waiters) {
        const auto waiter = weak.lock();
        if (waiter && waiter->IsWaitingFor(*this)) stillWaiting.push_back(waiter);
    }
    return stillWaiting;
}

bool RoutineTask::IsWaitingFor(const RoutineTask& other) const {
    // The kind is tested first, since GetEndWait casts `wait` unchecked.
    return waitKind == Wait::Kind::Routine && GetEndWait().GetAwaited() == &other;
}
