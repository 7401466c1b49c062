#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Neighbour.h"
#include "engine/base/Completion.h"

/// How often a placement may reward. A limit of 0 is none, and a negative one forbids the placement.
struct GRAdsPlacementInfo {
    int rateLimit = 0;
    int lifetimeLimit = 0;

    bool isAllowed(int timeFrameCount, int lifetimeCount) const {
        if (rateLimit < 0 || lifetimeLimit < 0) return false;
        return (rateLimit == 0 || timeFrameCount < rateLimit) && (lifetimeLimit == 0 || lifetimeCount < lifetimeLimit);
    }
};

/// The rewarded videos. A placement is a named place in the game that may show one.
class IAdverts {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// The timing from a placement's reward row.
    struct RewardTiming {
        int cooldownMinutes = 0;
        float AllowedViewsTimeFrameInHours = 0;
    };

    /// Those of this platform.
    virtual std::vector<std::string> GetAllAdPlacements() const { return {}; }
    virtual std::vector<std::string> GetAdsTheaterPlacements() const { return {}; }
    virtual std::optional<RewardTiming> FindRewardTiming(std::string_view /*placement*/) const { return {}; }
    virtual std::optional<GRAdsPlacementInfo> FindPlacementInfo(std::string_view /*placement*/) const { return {}; }
    virtual bool IsAdvertPlacementActive(std::string_view /*placement*/) { return false; }
    virtual bool IsRewardedVideoAvailable(std::string_view /*placement*/) { return false; }
    /// Does nothing while a video is loading.
    virtual void LoadRewardedVideo(std::string_view /*placement*/) {}
    virtual void ShowRewardedVideo(std::string_view /*placement*/) {}
    /// The id of the currency that the placement's video pays, or an empty text.
    virtual std::string GetRewardCurrency(std::string_view /*placement*/) const { return {}; }
    /// Shows the placement's video. `rewarded` is done once its reward is in the inventory.
    virtual void WatchForReward(std::string_view /*placement*/, Completion rewarded) { rewarded.Fail(); }
    /// A video has earned a bonus that the next level starts with.
    virtual bool HasPendingBonus() const { return false; }
    /// Uses up a full power that a video has earned, and tells whether there was one.
    virtual bool TakePowerBonus() { return false; }
    virtual void LoadInterstitial() {}
    virtual void ShowInterstitial(std::string_view /*placement*/) {}

    virtual bool IsVideoLoading() const { return false; }
    virtual bool IsVideoExpectedToLoad() const { return false; }
    /// Empty unless a video's reward is the token of a grab bag.
    virtual std::string GetRewardBagToken() const { return {}; }
    virtual std::string GetActiveTheaterPlacement() const { return {}; }
    /// The number of videos in the theatre's current set.
    virtual int GetTheaterVideoCount() const { return 5; }
};
