#pragma once

#include <string>
#include <vector>

#include "core/json/FieldReaders.h"

// The lists of a wrestler's record are read leniently: a value that is no list counts as absent.

inline const JsonArray* FindRecordList(const JsonObject& record, std::string_view key) {
    const JsonValue* value = record.if_contains(key);
    return value ? value->if_array() : nullptr;
}

/// An entry that is no text gives an empty one, so that positions are kept.
inline std::vector<std::string> ReadRecordTexts(const JsonObject& record, std::string_view key) {
    std::vector<std::string> texts;
    if (const JsonArray* list = FindRecordList(record, key)) {
        for (const JsonValue& entry : *list) texts.emplace_back(entry.is_string() ? entry.get_string().c_str() : "");
    }
    return texts;
}
