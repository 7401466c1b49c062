#include "core/time/ServerClock.h"
#include "frontend/carousel/LimitedTimeEventList.h"
#include "modes/fightcards/FightCard.h"
#include "modes/fightcards/FightCardManager.h"
#include "modes/fightcards/tables/FightCardData.h"
#include "modes/pve/tables/LeagueData.h"

namespace {

void AddFightCardCards(LimitedTimeEventList& list) {
    const Ref<FightCardManager> manager = FightCardManager::Instance();
    if (!manager) return;
    for (const FightCardPtr& card : manager->GetCards()) {
        const FightCardData& row = card->data;
        list.Add(row.EventCarouselID, {.id = row.ID,
                                       .link = "dat.action.fightcard/" + row.ID,
                                       .name = row.League->Name,
                                       .description = row.League->BookDescription,
                                       .picture = row.BattleHubImageOTA,
                                       .end = QZUtils::EpochToDateTime(card->ends)});
    }
}
CAROUSEL(50, AddFightCardCards);

}  // namespace
