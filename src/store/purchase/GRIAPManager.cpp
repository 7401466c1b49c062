/*
 * Takes a request to buy from its first checks to the record of the award, and loads the store's
 * products besides. `PurchaseProduct` refuses or accepts at once; a routine then waits for its
 * turn, hands the order to `layer`, and passes the result on to popups, analytics and events.
 * Loading, resending and buying share the flag `isWorking`, so the layer serves one of them at a
 * time. While the current player still has pending purchases, a new request only sends those
 * again.
 */
#include "store/purchase/GRIAPManager.h"

#include "app/session/SessionManager.h"
#include "core/time/ServerClock.h"
#include "core/util/Guid.h"
#include "engine/routines/Waits.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/World.h"
#include "frontend/carousel/EventCarousel.h"
#include "inventory/tables/ConsumableData.h"
#include "net/features/GameFeature.h"
#include "profile/PlayerInfoScript.h"
#include "store/offers/OffersDataManager.h"
#include "store/offers/OffersManager.h"
#include "store/purchase/LocalStore.h"
#include "store/purchase/PaymentEvents.h"
#include "store/tables/StoreData.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/popups/SimplePopupController.h"

COMPONENT(GRIAPManager);

namespace {

using enum TransactionResultType;

// Both gaps must have passed. With 0.6 seconds gone but only 3 frames, the next purchase is still
// refused.
constexpr double secondsBetweenPurchases = 0.5;
constexpr int framesBetweenPurchases = 4;

/// Delivers what was paid for in an earlier run, before the game opens.
class PurchaseRecovery : public GameFeature {
public:
    std::string_view GetFeatureId() const override { return "purchases"; }

    // The game also opens without a store.
    std::vector<LoadStep> GetServerLoadSteps() override {
        // The empty list stands for all products on sale. The load ends by sending the pending
        // purchases again, which is how an earlier run's goods arrive here.
        return {[](Completion done) {
            GRIAPManager::Instance()->GetAllProductData({}, Completion([done](Outcome) { done.Done(); }));
        }};
    }
};

// A package counts as sold if the currency store shows it or an offer names it. A product id
// shared by several packages is asked for once, and packages without an id are left out.
std::vector<std::string> ListProductIds() {
    const std::vector<OfferPtr>& offers = OffersDataManager::Instance()->GetOffers();
    std::vector<std::string> ids;
    for (const StoreData* package : StoreDataManager::Instance().GetDatabase()) {
        const bool isSold = package->ShowInCurrencyStore ||
                            std::ranges::count(offers, package->ID, &OffersData::hardCurrencyPackageID) > 0;
        if (isSold && !package->ProductID_Google.empty() && std::ranges::count(ids, package->ProductID_Google) == 0)
            ids.push_back(package->ProductID_Google);
    }
    return ids;
}

// Purchases that another account has made on this device stay in the stored list, but are neither
// sent nor in the way here.
std::vector<PendingPurchase> ReadPending() {
    return PendingPurchases::ReadOf(GRPlayerData::Current().ID);
}

void TellFailure(TransactionResultType result) {
    if (result == Succeeded || result == Canceled) return;
    const bool isPending = result == Retry || result == CommsError;
    const char* pendingTitle = result == Retry ? "!!ERROR_RETRY_TITLE" : "!!ERROR_SERVER_COMM_TITLE";
    SimplePopupController::Instance()->ShowMessage(
        isPending ? pendingTitle : "!!PURCHASE_FAILURE_TITLE",
        isPending ? "!!PURCHASE_FAILURE_ITEMS_LATER" : "!!PURCHASE_FAILURE_TRY_AGAIN");
}

// A booster that was bought is unlocked, whatever the player's level.
void RecordAward(const PendingPurchase& purchase, const ProposalContext& proposal) {
    GRPlayerData& player = GRPlayerData::Current();
    // There is no offer if the package was bought alone, or if the offer is no longer listed when
    // a pending purchase is awarded. The trackers then count the package instead.
    const OfferPtr offer = OffersDataManager::Instance()->FindOffer(purchase.m_OfferID);
    if (offer) {
        offer->OfferLastPurchaseDate = QZUtils::ServerTimeUtc();
        for (const RewardEntry& item : offer->GetConsumablesInOffer()) {
            const ConsumableData* booster = ConsumableDataManager::Instance().GetFromCurrencyId(item.GetItemID());
            if (booster) player.AddPurchasedBoost(booster->ID);
        }
    } else {
        player.Trackers.AccumulatePurchaseTracker(purchase.m_PackageID);
    }
    Analytics::TrackAward(purchase, proposal);
    const StoreData* package = StoreDataManager::Instance().GetData(purchase.m_PackageID, AllowNull);
    if (package) player.HighestPurchase = std::max(player.HighestPurchase, package->PriceInUSD);
    OffersDataManager::Instance()->DecrementStock(purchase.m_OfferID);
    PlayerInfoScript::SaveGR();
    if (offer) OffersManager::UpdateOffersAndDisplays();
}

}  // namespace

GAME_FEATURE(PurchaseRecovery);

void GRIAPManager::OnCreate() {
    QelSingleton::OnCreate();
    layer = GetObject().AddComponent<QelIAPManager>();
    layer->store = GetObject().AddComponent<LocalStore>();
    layer->paid.Connect(this, [](const PendingPurchase& purchase) { Analytics::TrackPurchaseAttempt(purchase); });
    onReceivedProductData.Connect(this, [](const std::string&) { EventCarousel::RefreshEventCarousel(); });
}

const QelIAPProduct* GRIAPManager::getProduct(std::string_view productId) const {
    const auto found = std::ranges::find(products, productId, &QelIAPProduct::productId);
    return found == products.end() ? nullptr : &*found;
}

std::string GRIAPManager::GetPriceText(const StoreData& package) const {
    const QelIAPProduct* product = getProduct(package.ProductID_Google);
    return product ? QelIAPPriceFormatter::changePriceFormat(product->priceFormatted) : "";
}

// The turn before may wait for the player, so this is no `Until`, which would tell the log.
Routine GRIAPManager::TakeTurn(Hold* turn) {
    while (isWorking) co_await NextFrame();
    // No wait lies between seeing the flag clear and setting it, so when several routines are
    // waiting, the first to resume gets the turn and the others go on waiting. The hold gives it
    // back even if its routine ends early.
    isWorking = true;
    *turn = Hold([this] { isWorking = false; });
}

void GRIAPManager::GetAllProductData(std::vector<std::string> productIds, Completion loaded) {
    StartRoutine(LoadProducts(productIds.empty() ? ListProductIds() : std::move(productIds), std::move(loaded)));
}

void GRIAPManager::GetProductInfoWithCallback(std::string productId, Completion found) {
    if (getProduct(productId)) return found.Done();
    // The outcome of the load is ignored and the list is searched again, because a load can
    // succeed without the store knowing this product.
    GetAllProductData({productId}, Completion(this, [this, productId, found](Outcome) {
                          getProduct(productId) ? found.Done() : found.Fail();
                      }));
}

Routine GRIAPManager::LoadProducts(std::vector<std::string> productIds, Completion loaded) {
    Hold turn;
    co_await TakeTurn(&turn);
    QelIAPManager::ProductList list;
    co_await layer->GetProductData(productIds, &list);
    // Only the products asked for are replaced. With a, b and c loaded, a request for b keeps a
    // and c, and b is gone if the store no longer returns it.
    std::erase_if(products,
                  [&](const QelIAPProduct& old) { return std::ranges::count(productIds, old.productId) > 0; });
    products.insert(products.end(), list.products.begin(), list.products.end());
    std::ranges::stable_sort(products, {}, &QelIAPProduct::priceInCents);
    // This result goes no further: `loaded` speaks for the products alone, and the pending
    // purchases have their own event.
    TransactionResultType resent = Succeeded;
    co_await ResendPending(&resent);
    // The turn ends before anyone is told, so listeners already find `IsBusy` false.
    turn.Release();
    onReceivedProductData.Raise(list.error);
    list.error.empty() ? loaded.Done() : loaded.Fail();
}

Routine GRIAPManager::ResendPending(TransactionResultType* outcome) {
    const std::vector<PendingPurchase> pending = ReadPending();
    // With nothing pending there is no event either, and `outcome` keeps what the caller put in.
    if (pending.empty()) co_return;
    // The last failure wins. If three purchases end with Succeeded, Retry and Succeeded, the
    // outcome is Retry, two rewards are raised, and the closing event carries false. That event is
    // only right if the caller starts with Succeeded, as both callers do.
    for (const PendingPurchase& purchase : pending) {
        PurchaseResult result{.purchase = purchase};
        co_await layer->ProcessIncompletePurchase(&result);
        Analytics::TrackPurchaseFinished(result);
        if (result.isFreshAward) RecordAward(result.purchase, {});
        if (result.type == Succeeded) {
            onCurrencyRewarded.Raise(false);
        } else {
            *outcome = result.type;
        }
    }
    onIncompletePurchasesCompleteCallback.Raise(*outcome == Succeeded);
}

// Before the first purchase of a run there is no end time, and nothing is too soon.
bool GRIAPManager::IsTooSoon() const {
    const Clock& clock = World::GetClock();
    return purchaseEndTime && (clock.GetRealTime() - *purchaseEndTime <= secondsBetweenPurchases ||
                               clock.GetFrame() - purchaseEndFrameCount < framesBetweenPurchases);
}

bool GRIAPManager::PurchaseProduct(std::string productId, std::string packageId, std::string offerId,
                                   Completion awarded, ProposalContext proposal) {
    // `purchasing` also holds the routine that resends for a buyer, so a second tap during that is
    // refused as well. `awarded` fails before this call returns.
    if (productId.empty() || packageId.empty() || isPurchasing() || IsTooSoon()) {
        awarded.Fail();
        return false;
    }
    // The answer is false because nothing new is bought, yet `awarded` is kept and fails later,
    // when the resending is over.
    if (!ReadPending().empty()) {
        purchasing = StartRoutine(ResendForBuyer(std::move(awarded)));
        return false;
    }
    PendingPurchase order{.m_ProductID = std::move(productId),
                          .m_OfferID = std::move(offerId),
                          .m_PackageID = std::move(packageId),
                          .m_AnalyticsId = NewGuid(),
                          .m_PlayerID = GRPlayerData::Current().ID};
    // A product that is not loaded can still be bought. Its amounts keep their defaults, and the
    // payment event then uses the price in the table.
    if (const QelIAPProduct* product = getProduct(order.m_ProductID)) {
        if (!product->currencyCode.empty()) order.m_CurrencyLocal = product->currencyCode;
        order.m_AmountLocal = product->priceInCents;
        order.m_AmountUsd = product->priceInCentsUsd;
    }
    purchasing = StartRoutine(Purchase(std::move(order), std::move(awarded), std::move(proposal)));
    return true;
}

// What is paid must be awarded before anything else is bought. The player hears of the delivery, or he would take his
// purchase for failed and pay for it again.
Routine GRIAPManager::ResendForBuyer(Completion awarded) {
    Hold turn;
    co_await TakeTurn(&turn);
    // If the turn before has already delivered everything, this stays Succeeded and the player
    // still gets the message.
    TransactionResultType resent = Succeeded;
    co_await ResendPending(&resent);
    if (resent == Succeeded)
        SimplePopupController::Instance()->ShowMessage("!!PURCHASE_DELIVERED_TITLE", "!!PURCHASE_DELIVERED_BODY");
    TellFailure(resent);
    // Even after a delivery this fails, since the purchase asked for now was not made.
    awarded.Fail();
}

Routine GRIAPManager::Purchase(PendingPurchase order, Completion awarded, ProposalContext proposal) {
    PurchaseResult result{.purchase = order};
    {
        // These holds end with the braces in reverse order: first the turn, then the pause in
        // resume analytics, then the input lock. The player can therefore answer the message that
        // `TellFailure` shows below.
        const InputLock::Hold lock;
        // Coming back from the store's dialog is no return to the game.
        SessionManager::useResumeAnalytics = false;
        const Hold away([] { SessionManager::useResumeAnalytics = true; });
        Hold turn;
        co_await TakeTurn(&turn);
        GRResourceData::Current().OnGoingTransactionSubType =
            order.m_OfferID.empty() ? order.m_PackageID : order.m_OfferID;
        Analytics::TrackPurchaseStarted(order);
        co_await layer->PurchaseProduct(&result);
        GRResourceData::Current().OnGoingTransactionSubType.clear();
    }
    // The gap to the next purchase starts here, before any listener runs. A handler below that
    // asks for another purchase at once is refused.
    purchaseEndTime = World::GetClock().GetRealTime();
    purchaseEndFrameCount = World::GetClock().GetFrame();
    TellFailure(result.type);
    Analytics::TrackPurchaseFinished(result);
    Analytics::TrackPurchaseResult(result);
    // The award is recorded and saved before the events, so listeners find the player's data up to
    // date.
    if (result.isFreshAward) RecordAward(result.purchase, proposal);
    if (result.type == Succeeded) onCurrencyRewarded.Raise(true);
    onPurchaseRequestComplete.Raise(result.type);
    result.type == Succeeded ? awarded.Done() : awarded.Fail();
}
