/*
 * Sees to it that a listener is not lost when nobody finishes its completion. Copies share one
 * state; finishing takes the listener out of it and calls it. If the state dies with the listener
 * still inside, the listener moves to a global list, from which it is later told that it was
 * dropped, or is discarded.
 */
#include "engine/base/Completion.h"

#include <mutex>
#include <utility>
#include <vector>

#include "engine/base/Guard.h"
#include "engine/base/Object.h"

namespace {

/// The last copy of a completion may go away on any thread.
struct DroppedListeners {
    std::mutex mutex;
    std::vector<Completion::Listener> listeners;

    void Add(Completion::Listener listener) {
        const std::lock_guard lock(mutex);
        listeners.push_back(std::move(listener));
    }
    std::vector<Completion::Listener> TakeAll() {
        // The listeners leave the lock before they are called or destroyed, since either may drop
        // a further completion, which would lock this mutex again.
        const std::lock_guard lock(mutex);
        return std::exchange(listeners, {});
    }
};

DroppedListeners& GetDropped() {
    static DroppedListeners& dropped = *new DroppedListeners;  // never destroyed: statics may hold completions
    return dropped;
}

void Tell(const Completion::Listener& listener, Outcome outcome) {
    Guarded(nullptr, "A completion's listener", [&] { listener(outcome); });
}

}  // namespace

struct Completion::State {
    Listener listener;

    ~State() {
        // Only stores the listener, because calling it here would run it on whichever thread let
        // go last.
        if (listener) GetDropped().Add(std::move(listener));
    }
};

Completion::Completion(Listener listener) : state(std::make_shared<State>()) {
    state->listener = std::move(listener);
}

Completion::Completion(const Object* owner, Listener listener)
    : Completion([id = owner->GetId(), listener = std::move(listener)](Outcome outcome) {
          // Looks the owner up when the outcome arrives; if it is gone, the outcome is ignored.
          if (ObjectTable::Find(id)) listener(outcome);
      }) {}

void Completion::Finish(Outcome outcome) const {
    // Taken out before the call, so finishing again, even from within the listener, does nothing.
    if (IsPending()) Tell(std::exchange(state->listener, nullptr), outcome);
}

bool Completion::IsPending() const {
    return state && state->listener;
}

void Completion::DeliverDropped() {
    for (const Listener& listener : GetDropped().TakeAll()) Tell(listener, Outcome::Dropped);
}

void Completion::ForgetDropped() {
    while (!GetDropped().TakeAll().empty()) continue;  // a listener may itself have held a completion
}
