/*
 * Keeps the list of shard offers and the time of their next change. Open subscribes to the manager
 * that supplies the list, and each arrival rebuilds both values and raises `changed`. OnFrame
 * compares that time with the server's clock and starts Refresh once it has passed. Refresh keeps
 * asking until OnOffersChanged sees a stock that has not run out and stops it.
 */
#include "store/SeasonStore.h"

#include "core/gates/FeatureSwitches.h"
#include "core/time/ServerClock.h"
#include "engine/base/WhenDone.h"
#include "engine/routines/Waits.h"
#include "engine/scene/ComponentClass.h"
#include "loot/bags/GrabBagManager.h"
#include "mail/notifications/IReminders.h"
#include "net/transport/QZServerOp.h"
#include "profile/account/GRPlayerData.h"
#include "store/Upsell.h"
#include "store/offers/OffersDataManager.h"
#include "store/offers/OffersManager.h"
#include "store/rules/SeasonClock.h"
#include "store/tables/StoreParams.h"

COMPONENT(SeasonStore);

namespace {

/// The server is given this long to stock up before it is asked.
constexpr float secondsBeforeRefresh = 3;
constexpr float secondsBetweenRetries = 30;

std::vector<OfferPtr> ListOffers() {
    const bool hasOwnList = FeatureSwitches::SeasonStoreV2();
    std::vector<OfferPtr> offers =
        hasOwnList ? OffersManager::Instance()->seasonOffers : OffersDataManager::Instance()->GetActiveOffers();
    // An offer without a package or goods is dropped here, so users of this list may read the
    // first of the goods without a test. The season's own list does not need ShowInStore.
    std::erase_if(offers, [hasOwnList](const OfferPtr& offer) {
        const bool isShown = offer->OfferType == OfferTypeEnum::SeasonStore && (hasOwnList || offer->ShowInStore);
        return !isShown || !offer->GetPackage() || offer->GetGoods().empty();
    });
    return offers;
}

void RemindOfSeasonStore(IReminders& reminders) {
    const int64_t lastRefresh = GRPlayerData::Current().seasonStoreRefreshTime;
    // A negative time means that there is no refresh to count from, so no reminder is set.
    if (lastRefresh < 0) return;
    reminders.Add(SeasonClock::GetSeasonStoreRefreshTimer(lastRefresh), DisableNotificationType::SeasonStore,
                  "!!LOCAL_SEASON_STORE_REFRESH_EVENT");
}
REMINDERS(RemindOfSeasonStore);

}  // namespace

void SeasonStore::ScheduleDelayedRefreshSeasonStoreItems(float seconds) {
    const Ref<SeasonStore> open = FindFirst<SeasonStore>();
    // A store that has no offers yet is left alone.
    if (open && !open->offers.empty()) open->StartRoutine(open->Fetch(seconds));
}

bool SeasonStore::OffersPaidRefresh() {
    return FeatureSwitches::SeasonStoreV2() && StoreParams::Get().SeasonStoreShowRefresh;
}

OfferPtr SeasonStore::FindOfferOfShards(std::string_view shardId) {
    for (const OfferPtr& offer : ListOffers()) {
        if (offer->GetStartEndTime() && offer->GetGoods().front().GetItemID() == shardId) return offer;
    }
    return nullptr;
}

void SeasonStore::Open() {
    const bool hasOwnList = FeatureSwitches::SeasonStoreV2();
    Event<>& arrived =
        hasOwnList ? OffersManager::Instance()->seasonOffersChanged : OffersDataManager::Instance()->offersChanged;
    arrived.Connect(this, &SeasonStore::OnOffersChanged);
    // Offers that arrived before the subscription raise no event here, so the handler is called
    // once directly.
    OnOffersChanged();
    if (hasOwnList && offers.empty()) StartRoutine(Fetch(0));
}

void SeasonStore::OnFrame() {
    // Without the second test, each frame after the end would start another Refresh.
    if (!HasRunOut() || IsRefreshing()) return;
    // The handle is set before the event, so that listeners already find IsRefreshing true.
    refreshing = StartRoutine(Refresh());
    changed.Raise();
}

void SeasonStore::BuyRefresh() {
    const StoreParams::Values& params = StoreParams::Get();
    UpsellJob{params.SeasonStoreRefreshCurrencyID, params.SeasonStoreRefreshCurrencyAmount}.Start(
        WhenDone(this, [] { OffersManager::RefreshSeasonStoreOffers()->ExecuteBlocking(); }));
}

void SeasonStore::OnOffersChanged() {
    offers = ListOffers();
    // This must follow the new list and precede HasRunOut, which compares against it.
    nextChange = FindNextChange();
    // An arrival that is itself out of date does not stop the refresh, and the retries go on.
    if (IsRefreshing() && !HasRunOut()) {
        refreshing.Stop();
        // The grab bags are restocked at the same time.
        GrabBagManager::Instance()->GetBagsOnSale()->ExecuteQuietly();
    }
    changed.Raise();
}

std::optional<DateTime> SeasonStore::FindNextChange() const {
    if (FeatureSwitches::SeasonStoreV2()) {
        const int64_t start = GRPlayerData::Current().seasonStoreRefreshTime;
        // Without a known start there is no next change, so HasRunOut stays false and OnFrame
        // fetches nothing.
        if (start <= 0) return std::nullopt;
        return DateTime(std::chrono::seconds(start + SeasonClock::GetPeriodSeconds()));
    }
    std::optional<DateTime> next = OffersDataManager::Instance()->SeasonStoreResetTime;
    for (const OfferPtr& offer : offers) {
        // The earliest end wins: with a reset at 18:00 and offers that end at 15:00 and 20:00, the
        // result is 15:00. Without a reset time the first end found is the starting value.
        if (const std::optional<DateTime> end = offer->GetExpirationTime()) next = std::min(next.value_or(*end), *end);
    }
    return next;
}

bool SeasonStore::HasRunOut() const {
    return nextChange && QZUtils::ServerTimeUtc() >= *nextChange;
}

// It is stopped by the arrival of a stock that has not run out.
Routine SeasonStore::Refresh() {
    // Requests go out about 3, 33 and 63 seconds after the end, and so on. The loop has no exit of
    // its own.
    co_await Fetch(secondsBeforeRefresh);
    while (true) co_await Fetch(secondsBetweenRetries);
}

Routine SeasonStore::Fetch(float delaySeconds) {
    co_await Seconds(delaySeconds);
    if (!FeatureSwitches::SeasonStoreV2()) co_return OffersManager::UpdateOffers();
    // This does not wait for the reply, which comes back through seasonOffersChanged.
    OffersManager::GetSeasonStoreOffers()->ExecuteQuietly();
}
