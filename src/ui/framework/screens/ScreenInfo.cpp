/*
 * Stores a screen's parameters as std::any values in a shared map. Adding goes through Insert,
 * which refuses a key that is taken, while reading and replacing go through Require, which refuses
 * an absent one. The pop callback is an ordinary entry under a key of its own.
 */
#include "ui/framework/screens/ScreenInfo.h"

#include "engine/base/Log.h"
#include "engine/base/Object.h"

namespace {

constexpr const char* popRoutineCallbackKey = "PopRoutineCallback";

template <class... Types>
void WriteIfOneOf(const std::string& key, const std::any& value, JsonObject& json) {
    // The pointer form of any_cast gives null unless the type is exact, so at most one attempt
    // writes, and a callback leaves no key.
    const auto write = [&](const auto* typed) {
        if (typed) json[key] = *typed;
    };
    (write(std::any_cast<Types>(&value)), ...);
}

}  // namespace

void ScreenInfo::AddFrom(const ScreenInfo& other, std::string_view otherKey, std::string_view key) {
    // Looked up before Insert, so an absent source key throws without leaving an empty entry here.
    const std::any& value = other.Require(otherKey, "for key");
    Insert(key) = value;
}

ScreenInfo& ScreenInfo::AddPopRoutineCallback(std::function<void()> callback) {
    return Add(popRoutineCallbackKey, std::move(callback));
}

std::function<void()> ScreenInfo::GetPopRoutineCallback() const {
    return TryGet<std::function<void()>>(popRoutineCallbackKey);
}

void ScreenInfo::RemovePopRoutineCallback() {
    entries->erase(popRoutineCallbackKey);
}

void ScreenInfo::ExecutePopRoutineCallback() const {
    // Runs a copy, so the callback may remove its own entry.
    if (const auto callback = GetPopRoutineCallback()) callback();
}

JsonObject ScreenInfo::ToJson() const {
    JsonObject json;
    for (const auto& [key, value] : *entries) WriteIfOneOf<bool, int, float, std::string>(key, value, json);
    return json;
}

ScreenInfo ScreenInfo::FromJson(const JsonObject& json) {
    ScreenInfo info;
    // Whole numbers become int and fractions float, as Get needs exact types. Arrays, objects and
    // null are dropped.
    for (const auto& [key, value] : json) {
        if (value.is_bool()) info.Add(key, value.get_bool());
        if (value.is_int64()) info.Add(key, static_cast<int>(value.get_int64()));
        if (value.is_double()) info.Add(key, static_cast<float>(value.get_double()));
        if (value.is_string()) info.Add(key, std::string(value.get_string()));
    }
    return info;
}

std::any& ScreenInfo::Insert(std::string_view key) {
    const auto [entry, isNew] = entries->try_emplace(std::string(key));
    if (!isNew) Throw("ScreenInfo already contains an entry with the key: {}", key);
    return entry->second;
}

std::any& ScreenInfo::Require(std::string_view key, std::string_view wording) const {
    const auto entry = entries->find(key);
    if (entry == entries->end()) Throw("ScreenInfo does not contain an entry {}: {}", wording, key);
    return entry->second;
}

void ScreenInfo::ThrowWrongType(std::string_view key, const std::type_info& wanted) const {
    // The lookup needs no check, since Get calls this only after Require has found the key.
    Throw("ScreenInfo holds a {} under {}, not a {}", GetTypeName(entries->find(key)->second.type()), key,
          GetTypeName(wanted));
}
