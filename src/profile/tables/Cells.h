#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/json/Json.h"
#include "engine/base/Color.h"

// The item tables are exported from spreadsheets, where a cell is a text whatever it looks like.
namespace Cells {

/// A text as it is, a number or a flag written out; an absent key and null give an empty text.
std::string LoadText(const JsonObject& row, std::string_view key);
/// `folder` followed by the cell's text; empty for an empty cell.
std::string LoadPath(const JsonObject& row, std::string_view key, std::string_view folder);
/// Reads "[255,128,0]", to which an alpha may be added. An empty cell gives `fallback`.
Color LoadColor(const JsonObject& row, std::string_view key, Color fallback);
/// The trimmed pieces between the separators, without the empty ones.
std::vector<std::string> SplitList(std::string_view text, char separator);

}  // namespace Cells
