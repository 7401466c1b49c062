/*
 * Splits an object with numbered keys into one object for each entry and joins them again,
 * numbering by the place in the vector, so that an erased entry leaves no gap.
 */
#include "devtools/editor/rules/NumberedEntries.h"

#include <fmt/core.h>

#include <charconv>

std::vector<JsonObject> NumberedEntries::Read(const JsonObject* list) {
    std::vector<JsonObject> entries;
    if (!list) return entries;
    for (const auto& entry : *list) {
        const std::string_view key = entry.key();
        // The length of the key without its number: 11 for "spawnWeight12". For digits alone npos
        // + 1 wraps to 0.
        const size_t digits = key.find_last_not_of("0123456789") + 1;
        size_t number = 0;
        std::from_chars(key.data() + digits, key.data() + key.size(), number);
        // Skips keys without a number, and numbers not below the count of keys, which keeps the
        // resize small.
        if (digits == key.size() || number >= list->size()) continue;
        if (number >= entries.size()) entries.resize(number + 1);
        entries[number][key.substr(0, digits)] = entry.value();
    }
    return entries;
}

JsonObject NumberedEntries::Write(const std::vector<JsonObject>& entries) {
    JsonObject list;
    for (size_t number = 0; number < entries.size(); ++number) {
        for (const auto& entry : entries[number])
            list[fmt::format("{}{}", std::string_view(entry.key()), number)] = entry.value();
    }
    return list;
}
