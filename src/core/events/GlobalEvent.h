#pragma once

#include <any>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"

/// What the listeners of a `GlobalEvent` are told.
struct EventInfo {
    std::string eventName;
    std::vector<std::any> info;

    /// None when there is no such argument or it is of another type. Texts are `std::string`.
    template <class T>
    std::optional<T> Get(size_t index) const {
        const T* argument = index < info.size() ? std::any_cast<T>(&info[index]) : nullptr;
        return argument ? std::optional<T>(*argument) : std::nullopt;
    }
};

/// Events by name, such as "CHECK_BADGES", for screens that do not know each other. Each behaves like any `Event`.
class GlobalEvent {
public:
    template <class Owner, class Operation>
    static void AddListener(std::string_view eventName, Owner* owner, Operation operation) {
        Named(eventName).Connect(owner, std::move(operation));
    }

    template <class Owner, class Class>
    static void RemoveListener(std::string_view eventName, Owner* owner, void (Class::*method)(const EventInfo&)) {
        Named(eventName).Disconnect(owner, method);
    }

    template <class... Args>
    static void Invoke(std::string_view eventName, Args... arguments) {
        Named(eventName).Raise({std::string(eventName), {Store(std::move(arguments))...}});
    }

private:
    static Event<const EventInfo&>& Named(std::string_view eventName);

    template <class T>
    static std::any Store(T argument) {
        using Stored = std::conditional_t<std::is_convertible_v<T, std::string_view>, std::string, T>;
        return Stored(std::move(argument));
    }
};
