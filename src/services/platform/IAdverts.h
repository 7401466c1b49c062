#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Neighbour.h"
#include "engine/base/Completion.h"
#include "services/adverts/rules/GRAdsPlacementInfo.h"

/// The rewarded videos. A placement is a named place in the game that may show one. Without an implementer, the game
/// has no adverts.
class IAdverts {
public:
    static constexpr Presence presence = Presence::Sometimes;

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
    /// Whether the placement may be offered to this player. The pause after a reward is up to `AdvertCounters`.
    virtual bool IsAdvertPlacementActive(std::string_view /*placement*/) { return false; }
    /// Whether a video can begin now. An empty placement is that of the theater's next video.
    virtual bool IsRewardedVideoAvailable(std::string_view /*placement*/) { return false; }
    /// Does nothing while a video is loading.
    virtual void LoadRewardedVideo(std::string_view /*placement*/) {}
    /// Shows the placement's video. `rewarded` is done once its reward is in the inventory, and fails if there is none;
    /// the player has been told why.
    virtual void ShowRewardedVideo(std::string_view /*placement*/, Completion rewarded = {}) { rewarded.Fail(); }
    /// The id of the currency that the placement's video pays, or an empty text.
    virtual std::string GetRewardCurrency(std::string_view /*placement*/) const { return {}; }
    /// A video has earned a bonus that the next level starts with.
    virtual bool HasPendingBonus() const { return false; }
    /// Uses up a full power that a video has earned, and tells whether there was one.
    virtual bool TakePowerBonus() { return false; }
    /// Shows a short advert that nobody has asked for. `closed` is answered at once if there is none to show.
    virtual void ShowInterstitial(std::string_view /*placement*/, Completion closed) { closed.Done(); }

    virtual bool IsVideoLoading() const { return false; }
    virtual bool IsVideoExpectedToLoad() const { return false; }
    /// Empty unless a video's reward is the token of a grab bag.
    virtual std::string GetRewardBagToken() const { return {}; }
    /// The placement of the theater's next video. The text belongs to its table.
    virtual std::string_view GetActiveTheaterPlacement() const { return {}; }
    /// The number of videos in the theater's series.
    virtual int GetTheaterVideoCount() const { return 5; }
};
