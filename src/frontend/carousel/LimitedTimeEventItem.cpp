/*
 * Answers from the row first and from the item's own fields where the row is empty, so
 * `EventCarousel` must be set beforehand.
 */
#include "frontend/carousel/LimitedTimeEventItem.h"

#include "core/time/ServerClock.h"
#include "frontend/carousel/tables/EventCarouselData.h"
#include "frontend/links/DeepLinkManager.h"
#include "services/platform/IAdverts.h"

const std::string& LimitedTimeEventItem::GetName() const {
    return EventCarousel->Title.empty() ? name : EventCarousel->Title;
}

const std::string& LimitedTimeEventItem::GetDescription() const {
    return EventCarousel->Description.empty() ? description : EventCarousel->Description;
}

std::string LimitedTimeEventItem::GetUri() const {
    const std::string& path = EventCarousel->LinkUri.empty() ? link : EventCarousel->LinkUri;
    return fmt::format("grindle://{}{}", path, isLiveEvent ? "/" + id : "");
}

bool LimitedTimeEventItem::IsEventActive() const {
    if (isAdvert && !Neighbour<IAdverts>().IsRewardedVideoAvailable("")) return false;
    // The end itself no longer counts as active; without an end, the row alone decides.
    return EventCarousel->IsActive() && (!end || QZUtils::ServerTimeUtc() < *end);
}

void LimitedTimeEventItem::JumpToEvent() const {
    // Checked again here, as a card can outlast its event until the carousel's next pass.
    if (IsEventActive()) DeepLinkManager::HandleOnDeepLinkRequested(GetUri(), true);
}
