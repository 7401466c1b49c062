#include "modes/events/rules/Deed.h"

#include <algorithm>

#include "battle/rules/tables/AbilityData.h"
#include "superstars/tables/WrestlerData.h"

void TellOfPieces(std::string_view name, int count, const DeedListener& tell) {
    constexpr std::string_view powerPieces[] = {"Power_ClearLine", "Power_ClearArea", "Power_ClearColor"};
    tell({"block", {std::string(name)}, count});
    if (std::ranges::count(powerPieces, name) > 0) tell({"usePowerCombo", {}, count});
}

void TellOfPower(std::string_view wrestlerID, int count, const DeedListener& tell) {
    TellOfPieces("power_used", count, tell);
    const WrestlerData* form = WrestlerDataManager::Instance().GetData(wrestlerID, AllowNull);
    const AbilityData* firstMove = form ? form->InnateCards[0] : nullptr;
    tell({"usePower", {firstMove ? firstMove->ID : ""}, count});
}

void TellOfMatches(int length, int count, const DeedListener& tell) {
    tell({.condition = "block", .count = count, .comboLength = length});
}
