/*
 * Fills the offer, season, segmentation and contract managers from the demo tables. ReadRecords
 * first adds the fields that describe the player's state to each row, then Ensure turns the rows
 * into offers and hands them out. Later calls stop early once offers exist.
 */
#include "store/SampleStore.h"

#include "core/json/FieldReaders.h"
#include "core/tables/ContentFolder.h"
#include "core/time/ServerClock.h"
#include "profile/SamplePlayer.h"
#include "profile/account/GRPlayerData.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "store/contracts/CashContracts.h"
#include "store/offers/OffersDataManager.h"
#include "store/offers/OffersManager.h"
#include "store/purchase/GRIAPManager.h"
#include "store/rules/SeasonClock.h"
#include "store/tables/CashContractData.h"
#include "store/tables/StoreParams.h"

namespace {

constexpr int daySeconds = 24 * 60 * 60;

JsonArray ReadRecords() {
    JsonArray records = ParseJsonOrThrow(ContentFolder::Demo().ReadTable("db_Offers.json").value()).as_array();
    for (JsonValue& value : records) {
        JsonObject& record = value.as_object();
        // Stock starts at its maximum, so a row with a StockMax of 5 has 5 left, and a row without
        // one gets 0.
        record["StockQuantity"] = QZUtils::LoadInt(record, "StockMax", 0);
        record["IsClicked"] = false;
        // Rows with BankHours expire in 86400 seconds, and the others get 0.
        record["OfferExpiresSecondsFromNow"] = record.contains("BankHours") ? daySeconds : 0;
        if (QZUtils::LoadString(record, "OfferType", "") == "SeasonStore")
            record["EndDate"] = QZUtils::ToIsoText(QZUtils::ServerTimeUtc() + std::chrono::seconds(daySeconds));
    }
    return records;
}

}  // namespace

void SampleStore::Ensure() {
    MakeSamplePlayer();
    // Without this test a second call would append the season's offers and the contracts again.
    if (!OffersDataManager::Instance()->GetOffers().empty()) return;
    std::vector<OfferPtr> offers;
    std::vector<OfferPtr>& season = OffersManager::Instance()->seasonOffers;
    GameSegmentationManager::Names ids;
    for (const OfferPtr& offer : ReadOffers(ReadRecords())) {
        const bool isOfSeason = offer->OfferType == OfferTypeEnum::SeasonStore;
        // Season rows beyond the number on display are left out of both lists. With a limit of 6,
        // the seventh is skipped.
        if (isOfSeason && std::cmp_equal(season.size(), StoreParams::Get().SeasonStoreNumberToDisplay)) continue;
        // The season list gets its own copy, so later changes to one object do not reach the
        // other.
        if (isOfSeason) season.push_back(std::make_shared<OffersData>(*offer));
        offer->CurrentFill = offer->FullAmount();
        offers.push_back(offer);
        ids.push_back(offer->ID);
    }
    GameSegmentationManager::Instance().SetOffers({{"Sample", ids}}, false);
    for (const CashContractData* contract : CashContractDataManager::Instance().GetDatabase())
        GRCashContractOffers::Current().validOffers.push_back({contract->ID});
    // The current period's start makes the next change fall at that period's end.
    GRPlayerData::Current().seasonStoreRefreshTime =
        static_cast<int>(SeasonClock::GetPeriodStart(QZUtils::EpochTime()));
    OffersDataManager::Instance()->SetOffers(std::move(offers), daySeconds);
    GRIAPManager::Instance()->GetAllProductData();
}
