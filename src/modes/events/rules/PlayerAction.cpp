#include "modes/events/rules/PlayerAction.h"

#include <algorithm>

#include "core/json/TextValues.h"

void ForEachBoardAction(const std::map<std::string, int>& pieces, const std::map<std::string, int>& matches,
                        const std::function<void(const PlayerAction&)>& use) {
    constexpr std::string_view powerPieces[] = {"Power_ClearLine", "Power_ClearArea", "Power_ClearColor"};
    for (const auto& [piece, count] : pieces) {
        const std::string_view name = piece;
        use({.condition = "block", .count = count, .types = {&name, 1}});
        if (name == "power_used") use({.condition = "usePower", .count = count});
        if (std::ranges::count(powerPieces, name) > 0) use({.condition = "usePowerCombo", .count = count});
    }
    for (const auto& [length, count] : matches) {
        const int comboLength = QZUtils::TryParseInvariant<int>(length).value_or(0);
        use({.condition = "block", .count = count, .comboLength = comboLength});
    }
}
