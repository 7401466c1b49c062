/*
 * Offers tools for the store: they fill or empty the piggy banks, report the segments and reset
 * offers by type. Each change goes to `OffersDataManager` first, and `OffersManager` then brings
 * the offers and their displays up to date, so the order of the two calls matters.
 */
#include "devtools/menu/DebugMenu.h"
#include "services/segmentation/SegmentationEvents.h"
#include "store/offers/OffersDataManager.h"
#include "store/offers/OffersManager.h"

namespace {

/// The server knows how full each piggy bank can be.
constexpr int enoughForAnyBank = 1'000'000;

void SetBanks(int fill) {
    OffersDataManager::Instance()->SetAllPiggyBankOffersFillCount(fill);
    OffersManager::UpdateOffersAndDisplays();
}

void ResetOffers(OfferTypeEnum type) {
    OffersDataManager::Instance()->ResetAllOffersByType(type);
    OffersManager::UpdateOffersAndDisplays();
}

void ReportSegments() {
    Analytics::SendRemoteVarsSegmentDataTrack();
    DebugMenu::Instance()->Tell("The segmentation service gets them.");
}

std::vector<DebugItem> ListOfferTools() {
    std::vector<DebugItem> items{{"Fill piggy banks", [] { SetBanks(enoughForAnyBank); }},
                                 {"Empty piggy banks", [] { SetBanks(0); }},
                                 {"Report segments", ReportSegments}};
    // The set gives one item for each type, however many offers share it: three offers of two
    // types make two items.
    std::set<OfferTypeEnum> types;
    for (const OfferPtr& offer : OffersDataManager::Instance()->GetOffers()) types.insert(offer->OfferType);
    for (const OfferTypeEnum type : types)
        items.push_back({fmt::format("Reset {}", GetEnumName(type)), [type] { ResetOffers(type); }});
    return items;
}
DEBUG_PAGE("Offers", ListOfferTools);

}  // namespace
