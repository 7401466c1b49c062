/*
 * Ties the store to the home screen through two steps and a carousel source. On arrival the offers
 * are updated, and later one offer from the list of tried characters may be shown. The carousel
 * gets a card for each active offer that names a carousel entry and has a package.
 */
#include "battle/level/controller/TrialCharacter.h"
#include "core/time/ServerClock.h"
#include "engine/scene/World.h"
#include "frontend/carousel/LimitedTimeEventList.h"
#include "frontend/home/HomeSteps.h"
#include "frontend/home/MainMenuController.h"
#include "store/StoreConfirmModals.h"
#include "store/offers/OffersDataManager.h"
#include "store/offers/OffersManager.h"
#include "store/purchase/GRIAPManager.h"
#include "ui/framework/notices/FunctionNoticeNode.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

void RefreshOffers() {
    FunctionNoticeNode::CreateGenericFunctionNotice("PiggyBank", OffersManager::UpdateOffersAndDisplays);
}
AT_HOME(Arrival, 30, RefreshOffers);

void ShowTrialOffer() {
    std::vector<std::string>& tried = TrialCharacter::GetTriedOffers();
    if (tried.empty()) return;
    const OfferPtr offer = OffersDataManager::Instance()->FindOffer(tried.front());
    // The entry is removed before the offer is checked, so one that is gone or no longer active is
    // used up too and cannot block those behind it.
    tried.erase(tried.begin());
    if (offer && OffersDataManager::IsFullyActive(*offer))
        StoreConfirmModals::Show(StoreOrder::Of(offer), {}, {{ProposalLocationType::home, "trial"}});
}

/// Each visit to the front end brings one trial offer at most.
struct LastTrialOffer {
    Ref<MainMenuController> home;
};

// The notice ends with its call. The screen that the jump opens is a notice of its own, so a jump that opens none
// holds nothing up.
void ProcessForcedShowOffer() {
    // This test comes before the visit is recorded, so an empty list does not use up the visit's
    // one offer.
    if (TrialCharacter::GetTriedOffers().empty()) return;
    const Ref<MainMenuController> home = MainMenuController::Instance();
    // Stores the current menu and compares it with the previous one in a single step. The same
    // menu means that this visit has had its offer; a new menu object counts as a new visit.
    if (std::exchange(WorldService<LastTrialOffer>().home, home) == home) return;
    FunctionNoticeNode::CreateGenericFunctionNotice("TrialOffer", ShowTrialOffer);
}
AT_HOME(News, 40, ProcessForcedShowOffer);

void AddOfferCards(LimitedTimeEventList& list) {
    // An offer that ends later than this shows no clock.
    constexpr std::chrono::days longestCountdown(30);
    if (!Neighbour<ITutorial>().IsFTUEComplete()) return;
    for (const OfferPtr& offer : OffersDataManager::Instance()->GetActiveOffers()) {
        const StoreOrder order = StoreOrder::Of(offer);
        // The package must be tested here, because the price text below dereferences it.
        if (offer->EventCarouselID.empty() || !order.package) continue;
        std::optional<DateTime> end = offer->GetExpirationTime();
        // Dropping the end removes the clock but keeps the card: an offer that ends in 45 days
        // shows none, and one that ends in 10 days counts down.
        if (end && *end > QZUtils::ServerTimeUtc() + longestCountdown) end.reset();
        list.Add(offer->EventCarouselID, {.id = offer->ID,
                                          .link = "dat.action.offer/" + offer->ID,
                                          .name = offer->StoreItemName,
                                          .description = offer->StoreItemTagline,
                                          .picture = order.GetPicture(),
                                          .cardTemplate = offer->cardTemplate,
                                          .end = end,
                                          .prize = GRIAPManager::Instance()->GetPriceText(*order.package),
                                          .originalPrice = order.GetOriginalPriceText(),
                                          .promotion = offer->StoreItemPromotion});
    }
}
CAROUSEL(100, AddOfferCards);

}  // namespace
