#include "server/feud/FeudScore.h"

#include <algorithm>

#include "social/feud/tables/FactionFeudData.h"
#include "social/feud/tables/FactionFeudScoring.h"

namespace {

using ScoringRules = std::vector<const FactionFeudScoringData*>;

/// The most stars for which there is a rule. A wrestler with more counts like one with these.
int GetMostStars(const ScoringRules& rules) {
    int most = 0;
    for (const FactionFeudScoringData* rule : rules) {
        if (rule->Parameter == rule->defeat) most = std::max(most, rule->InValue);
    }
    return most;
}

int ApplyFeudRule(const FactionFeudScoringData& rule, const FeudScore& score, int mostStars) {
    if (rule.Parameter == rule.damage) return score.damage / std::max(rule.InValue, 1) * rule.OutValue;
    if (rule.Parameter == rule.defeat) {
        const auto isMeant = [&](int stars) { return std::min(stars, mostStars) == rule.InValue; };
        return static_cast<int>(std::ranges::count_if(score.defeatedRarities, isMeant)) * rule.OutValue;
    }
    if (rule.Parameter == rule.gemMatch)
        return (rule.InValue == 4 ? score.fourMatches : score.fiveMatches) * rule.OutValue;
    return 0;
}

}  // namespace

JsonObject FeudScore::GetBreakdown(const FactionFeudData& feud) const {
    const ScoringRules rules = FactionFeudScoringDataManager::Instance().getDataForScoringId(feud.scoringID);
    const int mostStars = GetMostStars(rules);
    JsonObject breakdown;
    for (const FactionFeudScoringData* rule : rules) {
        JsonValue& points = breakdown[rule->Parameter];
        points = (points.is_int64() ? points.get_int64() : 0) + ApplyFeudRule(*rule, *this, mostStars);
    }
    return breakdown;
}

int FeudScore::GetPoints(const FactionFeudData& feud, int talent) const {
    int64_t points = 0;
    for (const auto& [rule, value] : GetBreakdown(feud)) points += value.get_int64();
    const float multiplier = FactionFeudMultiplierDataManager::Instance().GetMultiplier(talent);
    return static_cast<int>(static_cast<float>(points) * multiplier);
}
