#pragma once

#include <array>

#include "battle/rules/combat/XvYMatchType.h"

/// What a battle knows of its quest. The mode that stages a fight copies this from its own tables, so the rules of a
/// fight depend on none of them.
struct BattleQuest {
    std::string ID;
    std::string leagueId = {};
    std::string bookId = {};
    /// As the map shows it; it may be empty.
    std::string levelNumber = {};
    bool isLimitedTime = false;
    XvYMatchType format = XvYMatchType::SINGLE;
    /// They scale the opponents' stats, in the order of `WrestlerStat`.
    std::array<float, 7> AIStatsFactors = {1, 1, 1, 1, 1, 1, 1};
};
