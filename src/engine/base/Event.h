#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Guard.h"

/// Tells its listeners in the order in which they connected; a connection ends with its owner.
/// Who connects during a raise hears the next one; who disconnects or dies hears nothing more. A listener that
/// throws is logged and stops nobody else. A copy of an event has no listeners.
template <class... Args>
class Event {
public:
    using Listener = Callback<Args...>;

    Event() = default;
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }
    ~Event() {
        for (Raising* raising = innermost; raising; raising = raising->outer) raising->eventIsGone = true;
    }

    /// Takes a member function of `owner`, or a lambda. Connecting the same member function twice is once.
    template <class Owner, class Operation>
    void Connect(Owner* owner, Operation operation) {
        Connect(Listener(owner, std::move(operation)));
    }
    void Connect(Listener listener) {
        if (!innermost) std::erase_if(listeners, std::logical_not());
        if (std::ranges::find(listeners, listener) == listeners.end()) listeners.push_back(std::move(listener));
    }

    template <class Owner, class Class>
    void Disconnect(Owner* owner, void (Class::*method)(Args...)) {
        Disconnect(Listener(owner, method));
    }
    void Disconnect(const Listener& listener) { std::ranges::replace(listeners, Listener(listener), Listener()); }
    /// Ends all connections of `owner`, lambdas too.
    void Disconnect(const Object* owner) {
        for (Listener& listener : listeners) {
            if (listener.GetOwnerId() == owner->GetId()) listener = {};
        }
    }
    bool HasListeners() const { return !std::ranges::all_of(listeners, std::logical_not()); }

    void Raise(Args... args) {
        Raising raising{innermost};
        innermost = &raising;
        for (size_t i = 0, count = listeners.size(); i < count; ++i) {
            const ObjectId owner = listeners[i].GetOwnerId();
            try {
                listeners[i](args...);
            } catch (...) {
                LogFailure(ObjectTable::Find(owner), "A listener");
            }
            if (raising.eventIsGone) return;
        }
        innermost = raising.outer;
    }

private:
    struct Raising {
        Raising* outer;
        bool eventIsGone = false;
    };

    std::vector<Listener> listeners;  // those that left stay as empty places until the next Connect outside a raise
    Raising* innermost = nullptr;
};
