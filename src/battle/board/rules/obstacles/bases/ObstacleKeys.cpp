/*
 * Turns names in templates and levels into colours and into pointers to templates. The two colour
 * readers treat a bad name differently: one drops it, the other keeps its place. The template
 * readers share one lookup, which stops loading on an unknown name.
 */
#include "battle/board/rules/obstacles/bases/ObstacleKeys.h"

#include "battle/board/rules/level/BoardContent.h"
#include "core/json/EnumReaders.h"

namespace {

GemType ParseColor(std::string_view name) {
    return QZUtils::TryParseEnum<GemType>(name).value_or(GemType::None);
}

template <class Find>
auto LoadTemplate(const JsonObject& keys, std::string_view key, Find find) {
    const std::string name = QZUtils::LoadString(keys, key, "");
    const auto* found = find(name);
    // A name that finds nothing is an error in the data. Only an empty one may come back as null,
    // so callers have to be ready for that.
    if (!found && !name.empty()) throw FieldError(FieldError::Kind::BadText, key, name);
    return found;
}

}  // namespace

std::vector<GemType> ObstacleKeys::ParseColors(std::string_view names) {
    std::vector<GemType> colors;
    for (const std::string& name : SplitTrimmed(names, ',')) colors.push_back(ParseColor(name));
    // "Red, None, Blue" gives two colours, so a position in the result is not a position in the
    // text.
    std::erase(colors, GemType::None);
    return colors;
}

std::vector<GemType> ObstacleKeys::LoadPossibleGemColors(const JsonObject& keys, std::string_view key) {
    std::vector<GemType> colors;
    const JsonObject* list = QZUtils::TryLoadDict(keys, key);
    while (list) {
        const JsonValue* name = list->if_contains(fmt::format("possibleGemColor{}", colors.size()));
        if (!name) break;
        // Something must be added for each key found, a bad one too: the length of the list makes
        // the next key, and without growth the loop would read the same one forever. Keys 0, 1 and
        // 3 give two colours, as 2 is missing.
        colors.push_back(name->is_string() ? ParseColor(name->get_string()) : GemType::None);
    }
    return colors;
}

const BlockTemplate* ObstacleKeys::LoadBlockTemplate(const JsonObject& keys, std::string_view key,
                                                     const BoardContent& content) {
    return LoadTemplate(keys, key, [&](std::string_view name) { return content.FindBlockTemplate(name); });
}

const TileTemplate* ObstacleKeys::LoadTileTemplate(const JsonObject& keys, std::string_view key,
                                                   const BoardContent& content) {
    return LoadTemplate(keys, key, [&](std::string_view name) { return content.FindTileTemplate(name); });
}
