#pragma once

#include "server/battle/MatchRules.h"

/// What a fight for a quest lets begin, and what it pays. Another type of match for quests may derive from it.
class CampaignRules : public MatchRules {
public:
    void Start(Call& call, const StartMatchRequest& request,
               const std::vector<std::string>& wrestlerIds) const override;
    std::vector<JsonValue> End(Call& call, const EndMatchRequest& report) const override;
    /// Beginners lose none, so that they can fight again at once.
    bool CostsHealth(Call& call) const override;
    bool AllowsRevival() const override { return true; }
};
