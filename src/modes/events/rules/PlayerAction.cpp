#include "modes/events/rules/PlayerAction.h"

#include <algorithm>

#include "battle/rules/tables/AbilityData.h"
#include "superstars/tables/WrestlerData.h"

void TellOfPieces(std::string_view name, int count, const ActionListener& tell) {
    constexpr std::string_view powerPieces[] = {"Power_ClearLine", "Power_ClearArea", "Power_ClearColor"};
    tell({.condition = "block", .count = count, .types = {&name, 1}});
    if (std::ranges::count(powerPieces, name) > 0) tell({.condition = "usePowerCombo", .count = count});
}

void TellOfPower(std::string_view wrestlerID, int count, const ActionListener& tell) {
    TellOfPieces("power_used", count, tell);
    const WrestlerData* form = WrestlerDataManager::Instance().GetData(wrestlerID, AllowNull);
    const AbilityData* firstMove = form ? form->InnateCards[0] : nullptr;
    const std::string_view moveID = firstMove ? firstMove->ID : std::string_view();
    tell({.condition = "usePower", .count = count, .types = {&moveID, 1}});
}

void TellOfMatches(int length, int count, const ActionListener& tell) {
    tell({.condition = "block", .count = count, .comboLength = length});
}
