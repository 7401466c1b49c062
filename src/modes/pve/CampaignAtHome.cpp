#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "frontend/carousel/LimitedTimeEventList.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/LeagueData.h"
#include "profile/account/GRPlayerData.h"

namespace {

void AddNewcomersCard(LimitedTimeEventList& list) {
    if (GRPlayerData::Current().currentLevel < MiscParams::PVE_OnboardingCarousel_DeleteLevel())
        list.Add(MiscParams::PVE_OnboardingCarousel_CarouselID(), {});
}
CAROUSEL(10, AddNewcomersCard);

void AddLeagueCards(LimitedTimeEventList& list) {
    for (const LeagueData* league : LeagueDataManager::Instance().GetActiveEvents(true)) {
        if (!Campaign::Progress().IsLeagueUnlocked(0, league)) continue;
        list.Add(league->EventCarousel_ID, {.id = league->ID,
                                            .link = "dat.action.quests/" + league->ID,
                                            .name = league->IsBook() ? league->BookName : league->Name,
                                            .description = league->BookDescription,
                                            .picture = league->LogoArt,
                                            .cardTemplate = league->AdvertisementTemplate,
                                            .end = QZUtils::EpochToDateTime(league->GetEndTimestamp())});
    }
}
CAROUSEL(70, AddLeagueCards);

}  // namespace
