#include "loot/tiles/GachaEventAdvertisementTileScript.h"

#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/tables/GachaEventData.h"
#include "modes/events/ICarousel.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/widgets/ScrollTextObject.h"
#include "ui/parts/Countdown.h"

namespace {

void FillSample(GachaEventAdvertisementTileScript& tile) {
    const GachaEventData& event = *GachaEventDataManager::Instance().GetData("MidnightMatinee");
    tile.Populate({event.ID, event.Name, event.Description, QZUtils::ServerTimeUtc() + std::chrono::hours(53)});
}

}  // namespace

SCREEN("frontEnd_event_advert", GachaEventAdvertisementTileScript, FillSample);

void GachaEventAdvertisementTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, eventName, timer, description);
    ACTIONS(f, OnClickAdButton);
}

void GachaEventAdvertisementTileScript::Populate(LimitedTimeEventItem newEvent) {
    event = std::move(newEvent);
    eventName->SetTemplateText(event->name);
    description->ResetText(QelLocalization::Get(event->description));
    timer->GetObject().GetParent()->SetActive(event->end.has_value());
    if (event->end) timer->Start(*event->end);
}

bool GachaEventAdvertisementTileScript::IsEventActive() const {
    return !event || Neighbour<ICarousel>().IsEventActive(*event);
}

void GachaEventAdvertisementTileScript::OnClickAdButton() {
    if (event) Neighbour<ICarousel>().JumpToEvent(*event);
}
