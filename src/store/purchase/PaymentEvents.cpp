/*
 * Turns the stages of a purchase into analytics events and attributes for the segmentation. The
 * functions keep no state: they look up the package and the offer from the ids in the purchase
 * record, so they also work for one that was stored and sent again. Since either may be gone from
 * the tables by then, each lookup has a fallback or ends the tracking. The analytics id made with
 * the order ties the events of one purchase together.
 */
#include "store/purchase/PaymentEvents.h"

#include "battle/controller/BattleEvents.h"
#include "core/events/QelDebug.h"
#include "engine/base/Log.h"
#include "modes/pvp/IPvp.h"
#include "profile/EconomyEvents.h"
#include "profile/account/GRPlayerData.h"
#include "services/analytics/CommonEvents.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/segmentation/QelSegmentationManager.h"
#include "services/segmentation/SegmentationEvents.h"
#include "store/offers/OffersDataManager.h"
#include "store/purchase/GRIAPManager.h"
#include "store/tables/StoreData.h"

namespace Analytics {

namespace {

using enum TransactionResultType;

constexpr char iapType[] = "Coins";

// Null if the table no longer has the package, so callers must test it.
const StoreData* FindPackage(const PendingPurchase& purchase) {
    return StoreDataManager::Instance().GetData(purchase.m_PackageID, AllowNull);
}

OfferPtr FindOffer(const PendingPurchase& purchase) {
    return OffersDataManager::Instance()->FindOffer(purchase.m_OfferID);
}

// The offer's name comes first, then the package's, then an empty text. When an offer has ended,
// the event thus carries the package's name beside the id of the offer.
std::string GetSpecialName(const PendingPurchase& purchase) {
    if (const OfferPtr offer = FindOffer(purchase)) return offer->StoreItemName;
    return FindPackage(purchase) ? FindPackage(purchase)->Name : "";
}

std::string GetAnalyticsId(const PendingPurchase& purchase) {
    return purchase.m_AnalyticsId.empty() ? "unknown" : purchase.m_AnalyticsId;
}

// The context tells the stage, from payment reported to purchase complete. The amounts go out as
// the record has them, without the fallback to the table's price that `TrackPaymentOf` uses.
void TrackPaymentVerification(std::string_view context, bool success, const PendingPurchase& purchase) {
    GRAnalyticsManager::Instance()->TrackEvent("payment_verification",
                                               {{"type", context},
                                                {"amount_us", purchase.m_AmountUsd},
                                                {"amount_local", purchase.m_AmountLocal},
                                                {"local_currency_type", purchase.m_CurrencyLocal},
                                                {"special", GetSpecialName(purchase)},
                                                {"special_id", purchase.m_OfferID},
                                                {"store_sku", purchase.m_ProductID},
                                                {"game_sku", purchase.m_PackageID},
                                                {"payment_id", purchase.m_TransactionID},
                                                {"success", success},
                                                {"transaction_id", GetAnalyticsId(purchase)}});
}

// Other failures, such as a cancel or a lost connection, send an empty error and show only in the
// success flag.
std::string GetPaymentError(TransactionResultType result) {
    if (result == Failure) return "Transaction failure";
    return result == InvalidReceipt ? "Invalid receipt. Possible hack attempt?" : "";
}

void TrackPaymentOf(const PurchaseResult& result) {
    const PendingPurchase& purchase = result.purchase;
    const int priceUsd = FindPackage(purchase) ? FindPackage(purchase)->PriceInUSD : 0;
    // Amount and currency fall back together, so they always belong to each other. A record with
    // 459 and EUR for a package of 499 cents sends 459 EUR and 499 in US cents; with a local
    // amount of 0 it sends 499 USD, whatever currency it names.
    const bool hasLocalPrice = purchase.m_AmountLocal > 0;
    JsonObject extras{{"transaction_id", GetAnalyticsId(purchase)}};
    // The season and tournament are those active now, which for a late answer need not be those at
    // the start of the purchase.
    if (const std::optional<IPvp::Tournament> tournament = Neighbour<IPvp>().GetActiveTournament()) {
        extras["season_id"] = tournament->seasonId;
        extras["tournament_id"] = tournament->tournamentId;
    }
    // The id in the record decides, so a purchase stays a bundle after its offer has ended.
    extras["sku_type"] = purchase.m_OfferID.empty() ? "standard" : "bundle";
    extras["is_tester"] = hasLocalPrice && purchase.m_CurrencyLocal == "test";
    // A success also needs the store's transaction id. Without one, even a Succeeded result is
    // sent as unsuccessful, and with no error text.
    TrackPayment({.success = result.type == Succeeded && !purchase.m_TransactionID.empty(),
                  .error = GetPaymentError(result.type),
                  .amountLocal = hasLocalPrice ? purchase.m_AmountLocal : priceUsd,
                  .amountUs = priceUsd,
                  .localCurrencyName = hasLocalPrice ? purchase.m_CurrencyLocal : "USD",
                  .special = GetSpecialName(purchase),
                  .specialId = purchase.m_OfferID,
                  .storeSku = purchase.m_ProductID,
                  .gameSku = purchase.m_PackageID,
                  .paymentId = purchase.m_TransactionID,
                  .context = "menu"},
                 std::move(extras));
}

// The table has cents and these attributes take dollars. Dividing by 100.0 keeps the fraction: 499
// gives 4.99, where whole numbers would give 4.
void TrackRemoteVarsLastPurchase(const StoreData& package) {
    const double dollars = package.PriceInUSD / 100.0;
    QelSegmentationManager::Instance().TrackCustomEvent(
        {.name = "last_purchase", .parameters = {{"dollar_amount", dollars}}});
    SetUserAttributeForRemoteVars("lp.last_purchase", dollars, true);
    SetUserAttributeForRemoteVars("lp.sku_id", JsonValue(package.ID), true);
    // This needs the highest purchase from before the award. With 499 stored, a package of 999
    // sends 9.99; had `RecordAward` raised the value first, 999 would not exceed 999 and nothing
    // would be sent. An equal price sends nothing either.
    if (package.PriceInUSD > GRPlayerData::Current().HighestPurchase)
        SetUserAttributeForRemoteVars("lp.highest_purchase", dollars, true);
}

}  // namespace

void TrackPurchaseStarted(const PendingPurchase& purchase) {
    TrackStartPurchase(purchase.m_ProductID, 1,
                       {{"type", iapType}, {"discount_percent", 0.0}, {"context_of_offer", ""}});
}

// Success is always true here, since this stage says only that the store took the payment. Whether
// the goods were awarded follows with `purchase_complete`.
void TrackPurchaseAttempt(const PendingPurchase& purchase) {
    TrackPaymentVerification("purchase_attempt", true, purchase);
}

void TrackPurchaseFinished(const PurchaseResult& result) {
    JsonObject extras{{"productId", result.purchase.m_ProductID}};
    FinishPurchaseResult code = FinishPurchaseResult::Success;
    if (result.type == Succeeded) {
        extras["type"] = iapType;
    } else {
        // A bad receipt has its own code, and all other ends, a cancel included, share Fail. The
        // reason and the log tell those apart.
        code = result.type == InvalidReceipt ? FinishPurchaseResult::ReceiptFail : FinishPurchaseResult::Fail;
        extras["fail_reason"] = result.failReason;
        const std::string end = fmt::format("The purchase of {} has ended with {}: {}", result.purchase.m_PackageID,
                                            GetEnumName(result.type), result.failReason);
        // A cancel is an ordinary end and is only noted; the rest are logged as critical errors.
        result.type == Canceled ? Log::Info("{}", end) : QelDebug::LogCriticalError(end);
    }
    TrackFinishPurchase(code, result.purchase.m_Receipt, std::move(extras));
}

void TrackPurchaseResult(const PurchaseResult& result) {
    // The payment event depends on the result's flag, but the verification below is sent in either
    // case.
    if (result.paymentAnalytics) TrackPaymentOf(result);
    TrackPaymentVerification("purchase_complete", result.type == Succeeded, result.purchase);
}

void TrackAward(const PendingPurchase& purchase, const ProposalContext& proposal) {
    const StoreData* package = FindPackage(purchase);
    // Without the package there is no price to report, so the whole award goes untracked, even if
    // its offer is still known.
    if (!package) return;
    GRAnalyticsManager::Instance()->UpdateProperty("transactions", 1);
    // This total is in cents, unlike the dollars of the last purchase.
    GRAnalyticsManager::Instance()->UpdateProperty("total_spent", package->PriceInUSD);
    TrackRemoteVarsLastPurchase(*package);
    TrackRemoteVarsPurchasedOffer(true);
    TriggerInterstitialForRemoteVars("trigger.interstitial_store", {{"param.sku_id", package->ID}});

    // The proposal is closed with the context in which the player was asked. For a purchase sent
    // again that context is empty, and the analytics id is what links it to its start.
    const Proposal complete{proposal, ProposalActionType::complete, -1, purchase.m_AnalyticsId};
    const OfferPtr offer = FindOffer(purchase);
    // A purchase without a listed offer ends here as a sale of the package; what follows concerns
    // offers only.
    if (!offer) return TrackProposal_Cash(*package, complete);
    TrackProposal_Offer(*offer, complete);
    if (offer->OfferType == OfferTypeEnum::PiggyBank)
        TrackPiggyBankAction("claim", purchase.m_AnalyticsId, "home screen");
    // Each consumable in the offer is reported as a purchased boost of its own, under the same id.
    for (const RewardEntry& item : offer->GetConsumablesInOffer())
        TrackBoost(item.GetItemID(), BoostTrackingType::Purchase, -1, purchase.m_AnalyticsId);
}

}  // namespace Analytics
