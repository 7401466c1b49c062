#include "core/events/GlobalEvent.h"
#include "core/params/MiscParams.h"
#include "frontend/carousel/LimitedTimeEventList.h"
#include "frontend/home/HomeSteps.h"
#include "profile/PlayerInfoScript.h"
#include "services/platform/IAgeGate.h"
#include "social/factions/IFactions.h"
#include "ui/framework/menus/MenuType.h"
#include "ui/framework/overlays/ToastController.h"

namespace {

/// Tells of the hearts that the faction gave while the player was away.
void AnnounceDonatedHearts() {
    int& hearts = GRResourceData::Current().DonatedHeartCount;
    if (hearts == 0) return;
    GlobalEvent::Invoke("HEART_DONATION_SHOW");
    for (; hearts > 0; --hearts) ToastController::ShowAllianceHelpReceived();
    PlayerInfoScript::SaveGR();  // The save knows that they have been counted.
}
AT_HOME(Rest, 20, AnnounceDonatedHearts);

void AddInvitationCard(LimitedTimeEventList& list) {
    if (Neighbour<IFactions>().GetPlayerAllianceID().empty() &&
        !Neighbour<IAgeGate>().IsMenuAgeLocked(MenuType::Alliance))
        list.Add(MiscParams::AllianceCarousel_CarouselID(), {.link = "dat.action.alliance"});
}
CAROUSEL(90, AddInvitationCard);

}  // namespace
