#pragma once

#include "core/json/FindField.h"
#include "core/json/TextValues.h"
#include "profile/tables/Cells.h"

// What the quest tables and the loadout tables have in common.
namespace QuestColumns {

/// In an id column it continues the row above; in any other column of a quest it repeats the value above.
inline constexpr std::string_view ditto = "^";

/// An absent column gives `fallback`, and a text that is no number gives 0.
template <class Number>
Number ReadNumber(const JsonObject& row, std::string_view column, Number fallback = 0) {
    return QZUtils::FindField(row, column) ? QZUtils::ParseInvariantDefault<Number>(Cells::LoadText(row, column))
                                           : fallback;
}

}  // namespace QuestColumns
