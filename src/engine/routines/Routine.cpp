/*
 * Links coroutines to their task: a wait registers with the waiter's task, and control then falls
 * back to the task's loop, which resumes the next frame.
 */
#include "engine/routines/Routine.h"

#include "engine/routines/RoutineTask.h"

void Wait::await_suspend(std::coroutine_handle<RoutineFrame> waiter) {
    task = waiter.promise().task;
    task->BeginWait(*this);
    OnBegin(*task);
}

void Wait::await_resume() const {
    task->RethrowError();
}

Routine::~Routine() {
    // Push takes the frame away, so this destroys only a coroutine that no task took over.
    if (frame) frame->GetCoroutine().destroy();
}

void Routine::Call::OnBegin(RoutineTask& waiter) {
    waiter.Push(std::move(callee));
}

RoutineState RoutineHandle::GetState() const {
    return task ? task->GetState() : RoutineState::Finished;
}

void RoutineHandle::Stop() const {
    if (task) task->End(RoutineState::Stopped);
}

RoutineHandle::End RoutineHandle::operator co_await() const {
    return End(*this, true);
}

void RoutineHandle::End::OnBegin(RoutineTask& waiter) {
    if (!IsOver()) awaited.task->AddWaiter(waiter);
}

void RoutineFrame::unhandled_exception() {
    task->SetError(std::current_exception());
}

void RoutineFrame::BindTo(const Object& self) {
    object = self.GetId();
    objectEnded = !self.IsAlive();
    if (!objectEnded) TieTo(self);
}

void RoutineFrame::OnObjectEnded() {
    objectEnded = true;
    // Before there is a task the flag alone is kept, and Push picks it up later.
    if (task) task->DropEndedFrames();
}
