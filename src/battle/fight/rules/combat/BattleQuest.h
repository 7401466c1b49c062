#pragma once

#include <array>

#include "battle/fight/rules/combat/XvYMatchType.h"

/// What a battle knows of its quest. The mode that stages a fight copies this from its own tables, so the rules of a
/// fight depend on none of them.
struct BattleQuest {
    /// They scale the opponents' stats, in the order of `WrestlerStat`.
    using StatFactors = std::array<float, 7>;
    static constexpr StatFactors unscaled = {1, 1, 1, 1, 1, 1, 1};

    std::string ID;
    std::string leagueId = {};
    std::string bookId = {};
    /// As the map shows it; it may be empty.
    std::string levelNumber = {};
    bool isLimitedTime = false;
    XvYMatchType format = XvYMatchType::SINGLE;
    StatFactors AIStatsFactors = unscaled;
};
