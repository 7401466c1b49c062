#pragma once

#include <cstdint>
#include <limits>
#include <map>
#include <string>

/// How often the player has watched the rewarded videos of each placement, and from that, when a placement may
/// reward again. Times are Unix seconds, and a placement that is absent from a map counts as 0.
struct AdvertCounters {
    using ByPlacement = std::map<std::string, int64_t, std::less<>>;

    /// The wait of a placement whose lifetime limit is used up.
    static constexpr int never = std::numeric_limits<int>::max();

    ByPlacement AdvertCountsThisTimeFrame = SetAdPlacementDictionaryValues(0);
    /// The value is 0 while no time frame runs.
    ByPlacement AdvertCountTimeFramesEnd = SetAdPlacementDictionaryValues(0);
    ByPlacement AdvertCountsLifetime = SetAdPlacementDictionaryValues(0);
    /// When a video last failed to load or to show.
    int64_t AdvertNoFillSeenTime = 0;

    // The server owns these.
    ByPlacement AdvertLastRewardedTimeDict;
    /// It stands in for placements without an entry of their own.
    uint32_t AdvertLastRewardedTime = 0;
    uint32_t AdsTheaterExpirationTime = 0;
    int AdsTheaterLastWatchedIndex = 0;

    /// Every placement of this platform, with that value.
    static ByPlacement SetAdPlacementDictionaryValues(int64_t value);

    int64_t GetAdvertLastRewardTime(std::string_view placement) const;
    int GetAdvertCountsThisTimeFrame(std::string_view placement) const;
    int GetAdvertCountsLifetime(std::string_view placement) const;
    int64_t GetAdvertCountTimeFramesEnd(std::string_view placement) const;

    /// Clears a time frame that is over or does not fit its count, and then saves.
    void CheckResetAdvertCountTimeFrame(const std::string& placement);
    /// Counts a view, starts a time frame if none runs, and saves.
    void WatchedAdvert(const std::string& placement);
    void TrackAdNoFillSeen();

    /// In seconds from now.
    int GetAdvertAvailableRewardTime(std::string_view placement) const;
    bool IsAdPlacementActiveOrOnCooldown(std::string_view placement) const;
    bool AnyAdsTheaterPlacementActiveOrOnCooldown() const;
    bool AnyMainMenuAdPlacementActiveOrOnCooldown() const;
};
