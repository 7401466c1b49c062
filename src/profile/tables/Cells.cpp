#include "profile/tables/Cells.h"

#include "core/util/Strings.h"

std::string Cells::LoadText(const JsonObject& row, std::string_view key) {
    const JsonValue* value = row.if_contains(key);
    if (!value || value->is_null()) return {};
    return value->is_string() ? std::string(value->get_string()) : WriteJson(*value);
}

std::string Cells::LoadPath(const JsonObject& row, std::string_view key, std::string_view folder) {
    const std::string name = LoadText(row, key);
    return name.empty() ? name : std::string(folder) + name;
}

std::vector<std::string> Cells::SplitList(std::string_view text, char separator) {
    std::vector<std::string> pieces = SplitTrimmed(text, separator);
    std::erase(pieces, "");
    return pieces;
}
