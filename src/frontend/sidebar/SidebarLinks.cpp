#include "frontend/sidebar/SidebarLinks.h"

#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "modes/events/ILiveEvents.h"
#include "modes/events/IWinStreak.h"
#include "profile/account/GRPlayerData.h"
#include "services/platform/IAdverts.h"
#include "store/offers/OffersDataManager.h"
#include "ui/framework/screens/ITutorial.h"

namespace SidebarLinks {

namespace {

using Type = SidebarLinkType;
using Location = SidebarLinkLocation;

bool Matches(Type own, Type wanted) {
    return wanted == Type::All || (wanted == Type::NonOffer ? own != Type::Offer : own == wanted);
}

bool IsVideoComing(const SidebarLinkData& link) {
    IAdverts& adverts = Neighbour<IAdverts>();
    const bool isTheater = link.Type == Type::AdsTheater;
    if (adverts.IsVideoExpectedToLoad() || (isTheater && adverts.IsVideoLoading())) return true;
    adverts.LoadRewardedVideo(isTheater ? adverts.GetActiveTheaterPlacement() : "Home");
    return false;
}

bool IsFeatureRunning(const SidebarLinkData& link, DateTime now) {
    if (link.IsAdvert()) return IsVideoComing(link);
    if (link.Type == Type::CashContract) return FeatureSwitches::HCContracts_Active();
    if (link.Type == Type::RBE) return Neighbour<ILiveEvents>().GetNumCurrentRunningRBEofType(link.Subtype) > 0;
    if (link.Type != Type::WinStreak) return true;
    const auto streak = Neighbour<IWinStreak>().GetRunningWinStreak();
    return streak && streak->end >= now;
}

/// Returns none for a link that is not listed. Of the links to offers only a piggy bank's is, outside its schedules.
std::optional<DateTime> FindSortDate(const SidebarLinkData& link, DateTime now) {
    const std::optional<DateTime> start = link.GetActiveStart(now);
    if (link.OfferId.empty()) return start;
    const OfferPtr offer = OffersDataManager::Instance()->FindOffer(link.OfferId);
    const bool isRunningBank = offer && offer->OfferType == OfferTypeEnum::PiggyBank &&
                               OffersDataManager::IsFullyActive(*offer) && offer->OfferExpiresDate;
    return link.Type == Type::Offer && isRunningBank && !start ? std::optional(now) : std::nullopt;
}

int GetPriority(const SidebarLinkData* link) {
    const OfferPtr offer = OffersDataManager::Instance()->FindOffer(link->OfferId);
    return offer ? offer->Priority() : std::numeric_limits<int>::max();
}

}  // namespace

std::vector<const SidebarLinkData*> GetActiveLinks(Location location, Type type) {
    if (!Neighbour<ITutorial>().IsFTUEComplete()) return {};
    const DateTime now = QZUtils::ServerTimeUtc();
    std::vector<const SidebarLinkData*> links = SidebarLinkDataManager::Instance().FindAll([&](const auto& link) {
        return Matches(link.Type, type) && SupportsLocation(link, location) && IsFeatureRunning(link, now) &&
               FindSortDate(link, now);
    });
    std::ranges::stable_sort(links, {}, [now](const SidebarLinkData* link) {
        return std::pair(link->IsAdvert() != MiscParams::SidebarLinksAdsPreferred(), FindSortDate(*link, now));
    });
    if (type == Type::Offer) std::ranges::stable_sort(links, {}, GetPriority);
    return links;
}

bool IsActive(const SidebarLinkData& link) {
    const auto offer = link.Type == Type::Offer ? OffersDataManager::Instance()->FindOffer(link.OfferId) : nullptr;
    return offer && offer->MagnetOffer ? OffersDataManager::IsActive(*offer)
                                       : link.GetActiveStart(QZUtils::ServerTimeUtc()).has_value();
}

bool SupportsLocation(const SidebarLinkData& link, Location location) {
    const bool includesHome = location == Location::Home || location == Location::All;
    const bool isVideoOnMap = link.Type == Type::RewardedVideo && location == Location::Map;
    if (!(link.IsAdvert() && includesHome) && !isVideoOnMap) return link.NamesLocation(location);

    const AdvertCounters& adverts = GRPlayerData::Current().Adverts;
    if (isVideoOnMap) return adverts.IsAdPlacementActiveOrOnCooldown("Map");
    if (link.Type == Type::AdsTheater)
        return adverts.IsAdPlacementActiveOrOnCooldown(Neighbour<IAdverts>().GetActiveTheaterPlacement());
    return adverts.IsAdPlacementActiveOrOnCooldown("Home") || adverts.AnyAdsTheaterPlacementActiveOrOnCooldown();
}

std::string_view GetAdvertPlacementType(Location location) {
    if (location == Location::Home || location == Location::Home2) return "Home";
    return location == Location::Map ? "Map" : "Invalid";
}

}  // namespace SidebarLinks
