#include "store/tiles/TicketStoreButton.h"

#include "core/gates/FeatureSwitches.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/home/HomeChests.h"
#include "frontend/home/HomeSteps.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/flights/ItemTravelManager.h"
#include "loot/rules/ShardUnlocks.h"
#include "net/api/ServerCallNode.h"
#include "profile/rules/CountdownTexts.h"
#include "profile/save/Saved.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "store/offers/OffersManager.h"
#include "store/rules/SeasonClock.h"
#include "store/rules/StoreSaveData.h"
#include "store/tables/StoreData.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(TicketStoreButton);

namespace {

/// The server is given this long to stock up before it is asked.
constexpr float secondsBeforeRefresh = 3;

bool SellsMissingWrestler(const StoreData& package) {
    const PosterData* poster = ShardUnlocks::FindPoster(package.CurrencyConvertTo);
    return poster && !GRResourceData::Current().OwnsWrestlerOf(*poster);
}

void ForceRefreshSeasonStoreData() {
    if (FeatureSwitches::SeasonStoreV2())
        ServerCallNode::Queue("SeasonStore_DataGet", OffersManager::GetSeasonStoreOffers());
}
AT_HOME(Arrival, 20, ForceRefreshSeasonStoreData);

}  // namespace

void TicketStoreButton::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, progress, picture, timer);
    ACTIONS(f, OnClickTicketStore);
}

void TicketStoreButton::OnFirstFrame() {
    ItemTravelManager::Instance()->TargetHard = progress->chest;
    OffersManager::Instance()->seasonOffersChanged.Connect(this, &TicketStoreButton::OnSeasonOffersChanged);
}

void TicketStoreButton::OnSeasonOffersChanged() {
    std::vector<SeasonStoreOffer> newOffers;
    for (const OfferPtr& offer : OffersManager::Instance()->seasonOffers)
        newOffers.push_back({offer->hardCurrencyPackageID, offer->stock});
    UpdateSeasonStore(std::move(newOffers), GRPlayerData::Current().seasonStoreRefreshTime);
}

void TicketStoreButton::UpdateSeasonStore(std::vector<SeasonStoreOffer> newOffers, int lastRefreshTime) {
    if (!FeatureSwitches::SeasonStoreV2()) return;
    if (!newOffers.empty()) offers = std::move(newOffers);
    if (lastRefreshTime >= 1) refreshTime = lastRefreshTime;
    UpdateBestSeasonStoreOffer();
}

void TicketStoreButton::UpdateBestSeasonStoreOffer() {
    GRResourceData::Current().TrackCurrentShardAmounts();
    cheapest = nullptr;
    for (const SeasonStoreOffer& offer : offers) {
        const StoreData* package = StoreDataManager::Instance().GetData(offer.hardCurrencyPackageID, AllowNull);
        if (!package || offer.stock < 1 || !SellsMissingWrestler(*package)) continue;
        if (!cheapest || package->CurrencyCountFrom < cheapest->CurrencyCountFrom) cheapest = package;
    }
    const std::string icon =
        cheapest ? CurrencyDataManager::Instance().GetData(cheapest->CurrencyConvertTo)->IconTexture : "icons/check";
    ShowPicture(icon, picture);
}

bool TicketStoreButton::CheckIfRotatingStoreCollectable() const {
    return cheapest && GRResourceData::Current().HardCurrency() >= cheapest->CurrencyCountFrom;
}

// This is the only counter of diamonds while the store is separate, so it never stops at the price.
void TicketStoreButton::OnLateFrame() {
    const int diamonds = TopMenuController::Instance()->gains->GetShownAmount(CurrencyGains::Hard);
    const int price = cheapest ? cheapest->CurrencyCountFrom : 0;
    const bool hasNews = Saved<RotatingStoreSaveData>().IsNewDataAvailable;
    if (progress->Show(diamonds, price, cheapest && (diamonds >= price || hasNews)))
        Neighbour<ITutorial>().DelayCheckTrigger(UIManager::mainMenuRootName, 0.5f);
    UpdateSeasonStoreTimer();
}

void TicketStoreButton::UpdateSeasonStoreTimer() {
    const int64_t now = QZUtils::EpochTime();
    if (refreshTime < 0 || std::exchange(shownSecond, now) == now) return;
    const int left = SeasonClock::GetSeasonStoreRefreshTimer(refreshTime);
    if (left >= 2) return timer->SetText(CountdownTexts::BuildSeasonDaysString(left));
    refreshTime = -1;
    timer->SetTemplateText("!!REFRESHING");
    StartRoutine(RefreshSoon());
}

Routine TicketStoreButton::RefreshSoon() {
    co_await Seconds(secondsBeforeRefresh);
    ForceRefreshSeasonStoreData();
}

void TicketStoreButton::OnClickTicketStore() {
    UIManager::Instance()->QueuePush("UI_FrontEnd_Rotating_Store");
    Neighbour<ITutorial>().AdvanceTutorialState(UIManager::mainMenuRootName);
}
