#include "profile/account/AdvertCounters.h"

#include "core/params/MiscParams.h"
#include "core/time/LastTime.h"
#include "profile/PlayerInfoScript.h"
#include "services/platform/IAdverts.h"
#include "services/platform/IAgeGate.h"
#include "store/offers/OffersManager.h"

namespace {

constexpr int secondsPerHour = 3600;
constexpr float usualTimeFrameHours = 24;
constexpr std::string_view mainMenuPlacements[] = {"Home", "Map", "Carousel", "Bulletin", "Store"};

int64_t Find(const AdvertCounters::ByPlacement& values, std::string_view placement, int64_t fallback = 0) {
    const auto found = values.find(placement);
    return found == values.end() ? fallback : found->second;
}

int64_t GetTimeFrameSeconds(std::string_view placement) {
    const auto timing = Neighbour<IAdverts>().FindRewardTiming(placement);
    return static_cast<int64_t>((timing ? timing->AllowedViewsTimeFrameInHours : usualTimeFrameHours) * secondsPerHour);
}

}  // namespace

AdvertCounters::ByPlacement AdvertCounters::SetAdPlacementDictionaryValues(int64_t value) {
    ByPlacement values;
    for (const std::string& placement : Neighbour<IAdverts>().GetAllAdPlacements()) values[placement] = value;
    return values;
}

int64_t AdvertCounters::GetAdvertLastRewardTime(std::string_view placement) const {
    return Find(AdvertLastRewardedTimeDict, placement, AdvertLastRewardedTime);
}

int AdvertCounters::GetAdvertCountsThisTimeFrame(std::string_view placement) const {
    return static_cast<int>(Find(AdvertCountsThisTimeFrame, placement));
}

int AdvertCounters::GetAdvertCountsLifetime(std::string_view placement) const {
    return static_cast<int>(Find(AdvertCountsLifetime, placement));
}

int64_t AdvertCounters::GetAdvertCountTimeFramesEnd(std::string_view placement) const {
    return Find(AdvertCountTimeFramesEnd, placement);
}

void AdvertCounters::CheckResetAdvertCountTimeFrame(const std::string& placement) {
    const int64_t end = GetAdvertCountTimeFramesEnd(placement);
    const bool hasViews = GetAdvertCountsThisTimeFrame(placement) > 0;
    const bool isInOrder = hasViews ? QZUtils::GetSecondsLeft(end, GetTimeFrameSeconds(placement)) > 0 : end <= 0;
    if (isInOrder) return;
    AdvertCountsThisTimeFrame[placement] = 0;
    AdvertCountTimeFramesEnd[placement] = 0;
    PlayerInfoScript::SaveGR();
}

void AdvertCounters::WatchedAdvert(const std::string& placement) {
    ++AdvertCountsThisTimeFrame[placement];
    ++AdvertCountsLifetime[placement];
    int64_t& end = AdvertCountTimeFramesEnd[placement];
    if (end == 0) end = QZUtils::EpochTime() + GetTimeFrameSeconds(placement);
    PlayerInfoScript::SaveGR();
}

void AdvertCounters::TrackAdNoFillSeen() {
    AdvertNoFillSeenTime = QZUtils::EpochTime();
    OffersManager::UpdateOffersAndDisplays();
}

int AdvertCounters::GetAdvertAvailableRewardTime(std::string_view placement) const {
    const auto timing = Neighbour<IAdverts>().FindRewardTiming(placement);
    const int64_t cooldownMinutes = timing ? timing->cooldownMinutes : MiscParams::AdvertVideoCooldownMinutes();
    int64_t wait = 60 * cooldownMinutes - QZUtils::GetSecondsSince(GetAdvertLastRewardTime(placement));

    if (const auto limits = Neighbour<IAdverts>().FindPlacementInfo(placement)) {
        if (!limits->isAllowed(0, GetAdvertCountsLifetime(placement))) return never;
        if (!limits->isAllowed(GetAdvertCountsThisTimeFrame(placement), 0)) {
            const int64_t end = GetAdvertCountTimeFramesEnd(placement);
            wait = std::max(wait, QZUtils::GetSecondsLeft(end, GetTimeFrameSeconds(placement)));
        }
    }
    return static_cast<int>(std::clamp<int64_t>(wait, 0, never));
}

bool AdvertCounters::IsAdPlacementActiveOrOnCooldown(std::string_view placement) const {
    if (Neighbour<IAdverts>().IsAdvertPlacementActive(placement)) return true;
    const int wait = GetAdvertAvailableRewardTime(placement);
    return wait > 0 && wait != never && Neighbour<IAgeGate>().MayOfferAds();
}

// Every placement is asked, because asking is also what clears a time frame that is over.
bool AdvertCounters::AnyAdsTheaterPlacementActiveOrOnCooldown() const {
    return std::ranges::count_if(Neighbour<IAdverts>().GetAdsTheaterPlacements(), [this](const std::string& placement) {
               return IsAdPlacementActiveOrOnCooldown(placement);
           }) > 0;
}

bool AdvertCounters::AnyMainMenuAdPlacementActiveOrOnCooldown() const {
    for (const std::string_view placement : mainMenuPlacements) {
        if (IsAdPlacementActiveOrOnCooldown(placement)) return true;
    }
    return AnyAdsTheaterPlacementActiveOrOnCooldown();
}
