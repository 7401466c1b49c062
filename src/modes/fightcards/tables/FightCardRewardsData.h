#pragma once

#include "core/tables/DataManager.h"
#include "loot/rules/RewardEntry.h"

/// What the matches of a fight card pay to a line-up whose talent lies in this range. All tiers of a card share the id.
class FightCardRewardsData : public LoadableData {
public:
    int Tier = 1;
    int MinTalent = 0;
    int MaxTalent = 0;
    /// One for each match, in order.
    std::vector<RewardEntry> Items;

    void Populate(const JsonObject& row) override;
};

class FightCardRewardsDataManager : public DataManager<FightCardRewardsDataManager, FightCardRewardsData> {
public:
    FightCardRewardsDataManager();

    std::vector<const FightCardRewardsData*> GetRewardsForID(std::string_view id) const;
};
