#include "modes/events/rules/PlayerAction.h"

#include <algorithm>

void TellOfPieces(std::string_view name, int count, const ActionListener& tell) {
    constexpr std::string_view powerPieces[] = {"Power_ClearLine", "Power_ClearArea", "Power_ClearColor"};
    tell({.condition = "block", .count = count, .types = {&name, 1}});
    if (name == "power_used") tell({.condition = "usePower", .count = count});
    if (std::ranges::count(powerPieces, name) > 0) tell({.condition = "usePowerCombo", .count = count});
}

void TellOfMatches(int length, int count, const ActionListener& tell) {
    tell({.condition = "block", .count = count, .comboLength = length});
}
