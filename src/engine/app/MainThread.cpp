/*
 * Collects actions from any thread in a locked list and runs them on the main thread once a frame.
 * Posting a routine or blocking on an action goes through that same list, except that a blocking
 * call made on the main thread runs directly.
 */
#include "engine/app/MainThread.h"

#include <future>
#include <mutex>
#include <thread>

#include "engine/base/Guard.h"
#include "engine/scene/World.h"

namespace {

const std::thread::id mainThread = std::this_thread::get_id();
std::mutex postedLock;
std::vector<std::function<void()>> posted;

void Run(const std::function<void()>& action) {
    Guarded(nullptr, "An action for the main thread", action);
}

// Empties the list under the lock but lets the actions run after it is released, so an action can
// post another without a deadlock.
std::vector<std::function<void()>> TakePosted() {
    const std::scoped_lock lock(postedLock);
    return std::exchange(posted, {});
}

}  // namespace

void MainThread::Call(std::function<void()> action) {
    if (!action) return;
    const std::scoped_lock lock(postedLock);
    posted.push_back(std::move(action));
}

void MainThread::CallRoutine(Ref<Component> owner, std::function<Routine()> createRoutine) {
    Call([owner, createRoutine = std::move(createRoutine)] {
        // The owner is judged when the action runs, not when it was posted.
        if (owner && owner->GetObject().IsActiveInHierarchy()) {
            owner->StartRoutine(createRoutine());
        } else {
            World::StartRoutine(createRoutine());
        }
    });
}

void MainThread::CallAndBlock(const std::function<void()>& action) {
    if (!action) throw std::invalid_argument("action");
    if (std::this_thread::get_id() == mainThread) return Run(action);

    // Shared because `std::function` needs a copyable lambda and a promise is not. The action
    // itself can be held by reference, since the caller stays here until it has run.
    const auto hasRun = std::make_shared<std::promise<void>>();
    Call([&action, hasRun] {
        Run(action);
        hasRun->set_value();
    });
    hasRun->get_future().wait();
}

void MainThread::RunPosted() {
    for (const std::function<void()>& action : TakePosted()) Run(action);
}
