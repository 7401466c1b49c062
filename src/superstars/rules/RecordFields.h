#pragma once

#include <string>
#include <vector>

#include "core/json/FieldReaders.h"
#include "net/protocol/WireFields.h"

// A wrestler's record is read leniently: a value of another kind counts as absent, and costs nothing else.

/// `T` is int, int64_t or std::string.
template <class T>
T ReadRecordField(const JsonObject& record, std::string_view key, T fallback) {
    WireValues::TryRead(WireSource::Reply, key, [&] {
        if constexpr (std::is_same_v<T, int>) fallback = QZUtils::LoadInt(record, key, fallback);
        if constexpr (std::is_same_v<T, int64_t>) fallback = QZUtils::LoadLong(record, key, fallback);
        if constexpr (std::is_same_v<T, std::string>) fallback = QZUtils::LoadString(record, key, fallback);
    });
    return fallback;
}

inline const JsonArray* FindRecordList(const JsonObject& record, std::string_view key) {
    const JsonValue* value = record.if_contains(key);
    return value ? value->if_array() : nullptr;
}

inline const JsonObject* FindRecordObject(const JsonObject& record, std::string_view key) {
    const JsonValue* value = record.if_contains(key);
    return value ? value->if_object() : nullptr;
}

/// An entry that is no text gives an empty one, so that positions are kept.
inline std::vector<std::string> ReadRecordTexts(const JsonObject& record, std::string_view key) {
    std::vector<std::string> texts;
    if (const JsonArray* list = FindRecordList(record, key)) {
        for (const JsonValue& entry : *list) texts.emplace_back(entry.is_string() ? entry.get_string().c_str() : "");
    }
    return texts;
}
