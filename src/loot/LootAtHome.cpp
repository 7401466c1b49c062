#include "core/text/TextFormat.h"
#include "core/time/ServerClock.h"
#include "frontend/carousel/LimitedTimeEventList.h"
#include "frontend/home/HomeSteps.h"
#include "loot/bags/GrabBagManager.h"
#include "loot/rules/SSPreviewList.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GrabBagData.h"
#include "net/api/ServerCallNode.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

void RefreshBagsOnSale() {
    ServerCallNode::Queue("GrabBags_DataGet", GrabBagManager::Instance()->GetBagsOnSale());
}
AT_HOME(Arrival, 50, RefreshBagsOnSale);

// The superstars whom the loot screen advertises share one card, and take turns minute by minute.
void AddSuperstarCard(LimitedTimeEventList& list) {
    const std::vector<SSPreviewEntry> advertised =
        SSPreviewList::GetAdvertised(Neighbour<ITutorial>().IsFTUEComplete());
    if (advertised.empty()) return;
    const SSPreviewEntry& entry = advertised[QZUtils::EpochTime() / 60 % advertised.size()];
    const WrestlerData& form = *entry.FindForm();
    const std::string& link = entry.row.DeeplinkUri;
    std::string stars;
    for (int i = 0; i < form.Rarity; ++i) stars += "<sprite=\"shapes/star\">";
    list.Add("Superstars", {.link = link.empty() ? "dat.action.gacha" : link,
                            .name = form.Name(),
                            .description = ReplaceAll(entry.GetSalesText(), "\n", " "),
                            .picture = entry.MakeWrestler()->Look().PortraitTexture,
                            .prize = stars});
}
CAROUSEL(20, AddSuperstarCard);

void AddLootMachineCards(LimitedTimeEventList& list) {
    const bool isTutorialComplete = Neighbour<ITutorial>().IsFTUEComplete();
    for (const GachaEventStatus& status : GachaEventDataManager::Instance().GetCurrentEvents(isTutorialComplete)) {
        const GachaEventData& machine = *status.Event;
        if (!status.Active || !status.LimitedTimeGacha || machine.HideTimer) continue;
        list.Add(machine.EventCarouselID, {.id = machine.ID,
                                           .link = "dat.action.gacha/" + machine.ID,
                                           .name = machine.HideTitle ? "" : machine.Name,
                                           .description = machine.Description,
                                           .picture = machine.GachaArt,
                                           .end = machine.GetRun().end});
    }
}
CAROUSEL(30, AddLootMachineCards);

void AddBagCards(LimitedTimeEventList& list) {
    for (const auto& [id, bag] : GrabBagManager::Instance()->purchaseableGrabBags) {
        if (bag.useToken || bag.Stock < 1 || !bag.Data->ShowInStore || !bag.Sale.IsOpen()) continue;
        list.Add(bag.Data->EventCarouselID, {.id = id,
                                             .link = "dat.action.grabbag/" + id,
                                             .name = bag.Data->DisplayName,
                                             .description = bag.Data->Description,
                                             .picture = bag.Data->BagTextureStore,
                                             .end = bag.Sale.end});
    }
}
CAROUSEL(40, AddBagCards);

}  // namespace
