/*
 * Turns the text cells of a table row into strings, paths, colours and lists. The path and colour
 * loaders read through LoadText, so an absent key and an empty cell end the same way for both.
 */
#include "profile/tables/Cells.h"

#include "core/json/FindField.h"
#include "core/json/TextValues.h"
#include "core/util/Strings.h"

std::string Cells::LoadText(const JsonObject& row, std::string_view key) {
    return QZUtils::FindText(row, key).value_or("");
}

std::string Cells::LoadPath(const JsonObject& row, std::string_view key, std::string_view folder) {
    const std::string name = LoadText(row, key);
    return name.empty() ? name : std::string(folder) + name;
}

Color Cells::LoadColor(const JsonObject& row, std::string_view key, Color fallback) {
    std::string text = LoadText(row, key);
    if (text.empty()) return fallback;
    std::erase_if(text, [](char letter) { return letter == '[' || letter == ']'; });
    const std::vector<std::string> parts = SplitTrimmed(text, ',');
    if (parts.size() < 3) throw FieldError(FieldError::Kind::BadText, std::string(key), text);
    const auto channel = [&](size_t index) { return QZUtils::ParseInvariant<float>(parts[index]) / 255; };
    // Channels run from 0 to 255 in the cell and from 0 to 1 in the result, alpha included:
    // "[255,128,0]" gives 1, about 0.5, 0 and a full alpha, and a fourth part of 51 gives an alpha
    // of 0.2.
    return {channel(0), channel(1), channel(2), parts.size() > 3 ? channel(3) : 1};
}

std::vector<std::string> Cells::SplitList(std::string_view text, char separator) {
    std::vector<std::string> pieces = SplitTrimmed(text, separator);
    std::erase(pieces, "");
    return pieces;
}
