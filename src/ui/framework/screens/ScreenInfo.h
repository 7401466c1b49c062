#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "core/json/Json.h"

/// The parameters with which a screen is pushed. Copies share one bag: the screen, the history and a waiting notice
/// all see the same entries. Types are exact, but an enum counts as an int and any text as a `std::string`.
class ScreenInfo {
    template <class T>
    using Stored = std::conditional_t<std::is_enum_v<T>, int,
                                      std::conditional_t<std::is_convertible_v<T, std::string_view>, std::string, T>>;

public:
    ScreenInfo() : entries(std::make_shared<Entries>()) {}
    // A bag that was moved from is still a bag.
    ScreenInfo(const ScreenInfo&) = default;
    ScreenInfo& operator=(const ScreenInfo&) = default;

    /// Throws when the key is there already. Calls can be chained.
    template <class T>
    ScreenInfo& Add(std::string_view key, T value) {
        Insert(key) = static_cast<Stored<T>>(std::move(value));
        return *this;
    }
    /// Throws when the key is absent.
    template <class T>
    void Replace(std::string_view key, T value) {
        Require(key, "with the key") = static_cast<Stored<T>>(std::move(value));
    }
    bool KeyExists(std::string_view key) const { return entries->contains(key); }

    /// Throws when the key is absent or holds another type.
    template <class T>
    T Get(std::string_view key) const {
        const auto* value = std::any_cast<Stored<T>>(&Require(key, "for key"));
        if (!value) ThrowWrongType(key, typeid(T));
        return static_cast<T>(*value);
    }
    /// A default `T` when the key is absent.
    template <class T>
    T TryGet(std::string_view key) const {
        return KeyExists(key) ? Get<T>(key) : T();
    }
    /// Adds another bag's entry under a key of this one, whatever its type.
    void AddFrom(const ScreenInfo& other, std::string_view otherKey, std::string_view key);

    /// Runs each time a screen with this bag is popped.
    ScreenInfo& AddPopRoutineCallback(std::function<void()> callback);
    /// Empty when it has none.
    std::function<void()> GetPopRoutineCallback() const;
    void RemovePopRoutineCallback();
    void ExecutePopRoutineCallback() const;

    /// Flags, numbers and texts; other entries cannot be saved and are left out.
    JsonObject ToJson() const;
    static ScreenInfo FromJson(const JsonObject& json);

private:
    using Entries = std::map<std::string, std::any, std::less<>>;

    std::any& Insert(std::string_view key);
    std::any& Require(std::string_view key, std::string_view wording) const;
    [[noreturn]] void ThrowWrongType(std::string_view key, const std::type_info& wanted) const;

    std::shared_ptr<Entries> entries;
};
