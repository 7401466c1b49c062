#pragma once

#include <functional>
#include <memory>

#include "engine/base/Object.h"

/// A call that is bound weakly to its owner: once the owner is gone it is empty, and calling it does nothing.
/// Two callbacks are equal when they name the same operation of the same owner; one made from a lambda equals
/// only its own copies.
template <class... Args>
class Callback {
public:
    Callback() = default;

    template <std::derived_from<Object> Class, std::derived_from<Class> Owner>
    Callback(Owner* owner, void (Class::*method)(Args...))
        : owner(owner->GetId()), method(static_cast<Method>(method)) {}

    template <std::invocable<Args...> Lambda>
    Callback(const Object* owner, Lambda lambda)
        : owner(owner->GetId()), function(std::make_shared<Function>(std::move(lambda))) {}

    ObjectId GetOwnerId() const { return owner; }
    explicit operator bool() const { return ObjectTable::Find(owner) != nullptr; }
    bool operator==(const Callback&) const = default;

    void operator()(Args... args) const {
        Object* target = ObjectTable::Find(owner);
        if (!target) return;
        if (method) return (target->*method)(std::forward<Args>(args)...);
        const auto running = function;  // the call may replace this very callback
        (*running)(std::forward<Args>(args)...);
    }

private:
    using Method = void (Object::*)(Args...);
    using Function = std::function<void(Args...)>;

    ObjectId owner;
    Method method = nullptr;
    std::shared_ptr<Function> function;
};
