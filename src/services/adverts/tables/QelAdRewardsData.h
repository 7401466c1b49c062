#pragma once

#include "core/tables/DataManager.h"
#include "core/util/NamedEnum.h"
#include "loot/rules/RewardEntry.h"
#include "services/adverts/rules/GRAdsPlacementInfo.h"

/// What a video gives at once, beside the items that the server grants.
NAMED_ENUM(BasicRewardAction, None, SpecialPowerActivated);

/// What the video of a placement is worth, and how often it may be watched.
class QelAdRewardsData : public LoadableData {
public:
    std::string Placement;
    std::vector<RewardEntry> Rewards;
    std::vector<BasicRewardAction> ImmediateBonuses;
    GRAdsPlacementInfo limits;
    /// The least time between two rewards.
    int cooldownMinutes = 0;
    /// The player's level from which on the placement is offered.
    int MinLevelToView = 0;

    void Populate(const JsonObject& row) override;
};

class QelAdRewardsDataManager : public DataManager<QelAdRewardsDataManager, QelAdRewardsData> {
public:
    QelAdRewardsDataManager();

    /// The first row of the placement, or null.
    const QelAdRewardsData* GetRewards(std::string_view placement) const;
};
