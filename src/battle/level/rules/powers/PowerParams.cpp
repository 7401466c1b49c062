/*
 * Turns the text parameters of a power's row into counts, enum values, sizes, bands and lists. The
 * two list readers split at commas and take each entry as a name with an optional count, cutting
 * the name at the colon and reading the number behind it separately. An unknown name throws, while
 * a missing or unreadable count in a list falls back to 1.
 */
#include "battle/level/rules/powers/PowerParams.h"

#include "core/json/EnumReaders.h"
#include "engine/base/Log.h"

namespace {

// Without a colon `find` gives `npos`, so the whole entry is the name. The result is a view into
// `entry` and must not outlive it.
std::string_view GetName(std::string_view entry) {
    return Trim(entry.substr(0, entry.find(':')));
}

template <class Enum>
Enum ReadEnum(std::string_view text, std::string_view what) {
    const std::optional<Enum> value = QZUtils::TryParseEnum<Enum>(text);
    if (!value) Throw("\"{}\" is no {}", text, what);
    return *value;
}

}  // namespace

int PowerParams::ReadCount(std::string_view text) {
    return QZUtils::ParseInvariant<int>(text);
}

float PowerParams::ReadNumber(std::string_view text) {
    return QZUtils::ParseInvariant<float>(text);
}

GemType PowerParams::ReadGemType(std::string_view text) {
    return ReadEnum<GemType>(GetName(text), "gem type");
}

std::vector<PowerParams::Conversion> PowerParams::ReadConversions(std::string_view text) {
    std::vector<Conversion> conversions;
    for (const std::string& entry : Split(text, ',')) {
        Conversion conversion{.count = ReadCountAfterColon(entry, 1)};
        // Such entries are dropped before their names are read, so an unknown name with a count of
        // 0 does not throw.
        if (GetName(entry).empty() || conversion.count < 1) continue;
        for (const std::string& kind : SplitTrimmed(GetName(entry), '|')) {
            conversion.kinds.emplace_back();
            if (kind != "Power_ClearColor") conversion.kinds.back() = ReadGemType(kind);
        }
        conversions.push_back(std::move(conversion));
    }
    return conversions;
}

std::map<ObstacleType, int> PowerParams::ReadAdditionalDamage(std::string_view text) {
    std::map<ObstacleType, int> hits;
    for (const std::string& entry : Split(text, ',')) {
        if (GetName(entry).empty()) continue;
        const auto obstacle = ReadEnum<ObstacleType>(GetName(entry), "obstacle type");
        const int count = ReadCountAfterColon(entry, 1);
        // A kind that is named twice keeps its last count: "Crate:2,Crate:3" gives 3 hits.
        if (obstacle != ObstacleType::None && count >= 1) hits[obstacle] = count;
    }
    return hits;
}

PowerParams::Size PowerParams::ReadSize(std::string_view text) {
    const std::vector<std::string> parts = Split(text, 'x');
    if (parts.size() != 2) Throw("\"{}\" is no size such as 3x2", text);
    return {ReadCount(parts[0]), ReadCount(parts[1])};
}

PowerParams::Band PowerParams::ReadBand(std::string_view text) {
    const size_t colon = text.find(':');
    // A name without "Horizontal" means vertical lines, and a band without a colon is one line
    // wide.
    return {GetName(text).find("Horizontal") != std::string_view::npos,
            colon == std::string_view::npos ? 1 : ReadCount(text.substr(colon + 1))};
}

int PowerParams::ReadCountAfterColon(std::string_view text, int fallback) {
    const std::vector<std::string> parts = Split(text, ':');
    return parts.size() < 2 ? fallback : QZUtils::TryParseInvariant<int>(parts[1]).value_or(fallback);
}
