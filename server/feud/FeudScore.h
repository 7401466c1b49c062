#pragma once

#include <vector>

#include "core/json/Json.h"

class FactionFeudData;

/// What an attack has done, and what that is worth by the rules of the feud.
struct FeudScore {
    int damage = 0;
    /// The rarity of each superstar who was beaten.
    std::vector<int> defeatedRarities;
    int fourMatches = 0;
    int fiveMatches = 0;

    /// The points by rule, before they are multiplied.
    JsonObject GetBreakdown(const FactionFeudData& feud) const;
    /// `talent` is that of all line-ups of the attacker.
    int GetPoints(const FactionFeudData& feud, int talent) const;
};
