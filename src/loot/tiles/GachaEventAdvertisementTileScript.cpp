/*
 * Adds a running description to the carousel's event card. The base class fills the card from the
 * event, and the ticker then receives the translated description.
 */
#include "loot/tiles/GachaEventAdvertisementTileScript.h"

#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/templates/Fields.h"
#include "frontend/carousel/tables/EventCarouselData.h"
#include "loot/tables/GachaEventData.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/widgets/ScrollTextObject.h"

namespace {

void FillSample(GachaEventAdvertisementTileScript& tile) {
    // The row is dereferenced unchecked, so the table has to contain this id.
    const GachaEventData& machine = *GachaEventDataManager::Instance().GetData("MidnightMatinee");
    // The end is reckoned from the server's present time, so the sample never shows an expired
    // event.
    tile.Populate({.EventCarousel = EventCarouselDataManager::Instance().GetData(machine.EventCarouselID),
                   .name = machine.Name,
                   .description = machine.Description,
                   .end = QZUtils::ServerTimeUtc() + std::chrono::hours(53)});
}

}  // namespace

SCREEN("frontEnd_event_advert", GachaEventAdvertisementTileScript, FillSample);
// The template can do without `description`, since the ticker carries that text.
MAY_BE_LEFT_OUT(GachaEventAdvertisementTileScript, description);

void GachaEventAdvertisementTileScript::Describe(Fields& f) {
    LiveEventAdvertisementTileScript::Describe(f);
    FIELDS(f, ticker);
}

void GachaEventAdvertisementTileScript::Populate(const LimitedTimeEventItem& newItem) {
    LiveEventAdvertisementTileScript::Populate(newItem);
    // The key is translated here, before the ticker gets the text.
    ticker->ResetText(QelLocalization::Get(newItem.GetDescription()));
}
