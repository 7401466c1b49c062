#include "server/feud/FeudScore.h"

#include <algorithm>

#include "social/feud/tables/FactionFeudData.h"
#include "social/feud/tables/FactionFeudScoring.h"

namespace {

int ApplyFeudRule(const FactionFeudScoringData& rule, const FeudScore& score) {
    if (rule.Parameter == rule.damage) return score.damage / std::max(rule.InValue, 1) * rule.OutValue;
    if (rule.Parameter == rule.defeat)
        return static_cast<int>(std::ranges::count(score.defeatedRarities, rule.InValue)) * rule.OutValue;
    if (rule.Parameter == rule.gemMatch)
        return (rule.InValue == 4 ? score.fourMatches : score.fiveMatches) * rule.OutValue;
    return 0;
}

}  // namespace

JsonObject FeudScore::GetBreakdown(const FactionFeudData& feud) const {
    JsonObject breakdown;
    for (const FactionFeudScoringData* rule :
         FactionFeudScoringDataManager::Instance().getDataForScoringId(feud.scoringID)) {
        JsonValue& points = breakdown[rule->Parameter];
        points = (points.is_int64() ? points.get_int64() : 0) + ApplyFeudRule(*rule, *this);
    }
    return breakdown;
}

int FeudScore::GetPoints(const FactionFeudData& feud, int talent) const {
    int64_t points = 0;
    for (const auto& [rule, value] : GetBreakdown(feud)) points += value.get_int64();
    const float multiplier = FactionFeudMultiplierDataManager::Instance().GetMultiplier(talent);
    return static_cast<int>(static_cast<float>(points) * multiplier);
}
