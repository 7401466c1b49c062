/*
 * Keeps started routines in their starting order and offers each a turn in Resume. A task joins
 * the list before it first runs, and ended ones are dropped only after the outermost Resume has
 * finished its loop. A RoutineGroup lists its own tasks a second time, so that an owner can end
 * them together.
 */
#include "engine/routines/Scheduler.h"

#include <algorithm>

#include "engine/routines/RoutineTask.h"

namespace {

using Tasks = std::vector<std::shared_ptr<RoutineTask>>;

void ForgetEnded(Tasks& tasks) {
    std::erase_if(tasks, [](const auto& task) { return !task->IsActive(); });
}

}  // namespace

RoutineHandle Scheduler::Start(Routine routine) {
    auto task = Add(std::move(routine));
    task->Start();
    return RoutineHandle(std::move(task));
}

std::shared_ptr<RoutineTask> Scheduler::Add(Routine routine) {
    return tasks.emplace_back(std::make_shared<RoutineTask>(std::move(routine), clock));
}

bool Scheduler::Resume(Moment moment) {
    bool anyResumed = false;
    bool anyEnded = false;
    ++resumeDepth;
    // Goes by index and up to the old count: a routine may start others, which grows the list, and
    // those have already had their first run.
    for (size_t i = 0, count = tasks.size(); i < count; ++i) {
        anyResumed |= tasks[i]->ResumeIfDue(moment);
        anyEnded |= !tasks[i]->IsActive();
    }
    if (--resumeDepth == 0 && anyEnded) ForgetEnded(tasks);
    return anyResumed;
}

void Scheduler::StopAll() {
    for (size_t i = 0; i < tasks.size(); ++i) tasks[i]->End(RoutineState::Stopped);
}

bool Scheduler::IsIdle() const {
    return std::ranges::none_of(tasks, &RoutineTask::IsActive);
}

std::optional<double> Scheduler::GetNextWakeTime() const {
    std::optional<double> earliest;
    for (const auto& task : tasks) {
        const std::optional<double> time = task->GetWakeTime();
        if (time && (!earliest || *time < *earliest)) earliest = time;
    }
    return earliest;
}

RoutineHandle RoutineGroup::Start(Scheduler& scheduler, Routine routine) {
    // Clears out ended tasks just before the list would have to grow.
    if (tasks.size() == tasks.capacity()) ForgetEnded(tasks);
    auto task = tasks.emplace_back(scheduler.Add(std::move(routine)));
    task->Start();
    return RoutineHandle(std::move(task));
}

void RoutineGroup::EndAll(RoutineState how) {
    // The list is emptied first, since ending a task runs destructors that may reach this group
    // again.
    for (const auto& task : std::exchange(tasks, {})) task->End(how);
}
