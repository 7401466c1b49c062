/*
 * Adds the card of a rewarded video to the carousel once the tutorial is complete, the placement
 * "Carousel" is active and its waiting time is over. Without a running row that links to the
 * advert action there is no card and no load.
 */
#include "core/util/Strings.h"
#include "frontend/carousel/LimitedTimeEventList.h"
#include "frontend/carousel/tables/EventCarouselData.h"
#include "profile/account/GRPlayerData.h"
#include "services/platform/IAdverts.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

// Only the first running row of this kind counts.
void AddVideoCard(LimitedTimeEventList& list) {
    IAdverts& adverts = Neighbour<IAdverts>();
    if (!Neighbour<ITutorial>().IsFTUEComplete() || !adverts.IsAdvertPlacementActive("Carousel")) return;
    if (GRPlayerData::Current().Adverts.GetAdvertAvailableRewardTime("Carousel") > 0) return;
    const EventCarouselData* row = EventCarouselDataManager::Instance().Find([](const EventCarouselData& data) {
        // The link is lowered before the search, so the text searched for must stay in lower case.
        return ToLower(data.LinkUri).find("dat.action.advert") != std::string::npos && data.IsActive();
    });
    if (!row) return;
    adverts.LoadRewardedVideo("Home");
    list.Add(row->ID, {.isAdvert = true});
}
CAROUSEL(110, AddVideoCard);

}  // namespace
