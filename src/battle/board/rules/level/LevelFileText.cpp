/*
 * Turns the keys of a level into JSON text with a fixed line layout. Each key first gets a place,
 * made of a section and a number; a stable sort puts the keys in that order, and neighbours with
 * equal places are written on one line. Nested objects and arrays are written by recursion, while
 * plain values are left to `WriteJson`.
 */
#include "battle/board/rules/level/LevelFileText.h"

#include <algorithm>
#include <charconv>
#include <ranges>
#include <vector>

namespace {

/// Lines are sorted by these numbers. Keys with the same numbers share a line.
struct LinePlace {
    // Compared before `number`, since the defaulted comparison goes by the order of declaration.
    int section = 0;
    int number = 0;

    auto operator<=>(const LinePlace&) const = default;
};

// "gridcell12" with anything after it gives {5, 12}, so all keys of cell 12 meet on one line, and
// cell 2 comes before cell 12.
LinePlace FindLinePlace(std::string_view key) {
    constexpr std::array<std::string_view, 5> size{"gridWidth", "gridHeight", "hiddenRowCount", "topRow", "maxMoves"};
    constexpr std::array<std::string_view, 2> goalHead{"useGoals", "goalCount"};
    constexpr std::array<std::string_view, 2> limits{"spawnLimits", "tileSpawnLimits"};
    if (std::ranges::count(size, key) > 0) return {1};
    if (std::ranges::count(goalHead, key) > 0) return {2};
    // The index serves as the number, {4, 0} and {4, 1}, which gives each of the two lists a line
    // of its own.
    if (const auto found = std::ranges::find(limits, key); found != limits.end())
        return {4, static_cast<int>(found - limits.begin())};

    constexpr std::array<std::pair<std::string_view, int>, 3> numbered{{{"goal", 3}, {"gridcell", 5}, {"spawner", 6}}};
    for (const auto& [prefix, section] : numbered) {
        if (!key.starts_with(prefix)) continue;
        int number = 0;
        const char* digits = key.data() + prefix.size();
        // Without a number after the prefix, `from_chars` stays at `digits`, and the key ends up
        // in section 0 with the unknown ones.
        if (std::from_chars(digits, key.data() + key.size(), number).ptr != digits) return {section, number};
    }
    return {0};
}

void AppendSpaced(const JsonValue& value, std::string& text);

void AppendEntry(std::string_view key, const JsonValue& value, std::string& text) {
    text += WriteJson(JsonValue(key)) + ": ";
    AppendSpaced(value, text);
}

/// Like `WriteJson`, but with a space after each comma and colon.
void AppendSpaced(const JsonValue& value, std::string& text) {
    const char* separator = "";
    if (const JsonObject* object = value.if_object()) {
        text += '{';
        for (const auto& entry : *object) {
            // Gives an empty string the first time and a comma from then on, so none trails at the
            // end.
            text += std::exchange(separator, ", ");
            AppendEntry(entry.key(), entry.value(), text);
        }
        text += '}';
    } else if (const JsonArray* array = value.if_array()) {
        text += '[';
        for (const JsonValue& element : *array) {
            text += std::exchange(separator, ", ");
            AppendSpaced(element, text);
        }
        text += ']';
    } else {
        text += WriteJson(value);
    }
}

}  // namespace

std::string WriteLevelFile(const JsonObject& keys) {
    struct Entry {
        LinePlace line;
        const JsonObject::value_type* content;
    };
    std::vector<Entry> entries;
    for (const auto& entry : keys) entries.push_back({FindLinePlace(entry.key()), &entry});
    // Stable, so that keys with the same place keep the order they have in `keys`.
    std::ranges::stable_sort(entries, {}, &Entry::line);

    std::string text = "{";
    for (size_t i = 0; i < entries.size(); ++i) {
        const bool continuesLine = i > 0 && entries[i - 1].line == entries[i].line;
        text += i == 0 ? "\n  " : continuesLine ? ", " : ",\n  ";
        AppendEntry(entries[i].content->key(), entries[i].content->value(), text);
    }
    return text + "\n}\n";
}
