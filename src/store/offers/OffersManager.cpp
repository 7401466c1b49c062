#include "store/offers/OffersManager.h"

#include "app/session/SessionManager.h"
#include "core/params/MiscParams.h"
#include "engine/routines/Waits.h"
#include "engine/scene/ComponentClass.h"
#include "frontend/home/MainMenuController.h"
#include "net/api/StateRequests.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/StoreRecords.h"
#include "profile/save/Saved.h"
#include "store/StoreEvents.h"
#include "store/offers/OffersDataManager.h"
#include "store/rules/SeasonClock.h"
#include "store/rules/StoreSaveData.h"
#include "store/tables/StoreData.h"

COMPONENT(OffersManager);
STATE_REQUEST(GetOffersRequest);
STATE_REQUEST(GetLimitedOffersRequest);

namespace {

void OnOffers(const OffersMessage& message) {
    OffersManager::Instance();  // It pushes the attributes from the first list on.
    OffersDataManager::Instance()->SetOffers(ReadOffers(message.offers), message.seasonSeconds.value_or(-1));
    if (const Ref<MainMenuController> home = MainMenuController::Instance()) home->UpdateOffers();
}
MESSAGE_HANDLER(OnOffers);

void SetSeasonOffers(const JsonArray& records) {
    std::vector<OfferPtr>& offers = OffersManager::Instance()->seasonOffers;
    offers = ReadOffers(records);
    // They were asked for by their type, which a server need not repeat.
    for (const OfferPtr& offer : offers) offer->OfferType = OfferTypeEnum::SeasonStore;
    OffersManager::Instance()->seasonOffersChanged.Raise();
}

void OnLimitedOffers(const LimitedOffersMessage& message) {
    // Some servers go on counting from the first period, or send its start only once.
    const int known = message.refreshTime > 0 ? message.refreshTime : GRPlayerData::Current().seasonStoreRefreshTime;
    const int start = known > 0 ? static_cast<int>(SeasonClock::GetLatestChange(known)) : 0;
    if (start > 0 && std::exchange(GRPlayerData::Current().seasonStoreRefreshTime, start) != start) {
        Saved<RotatingStoreSaveData>().UpdateSavedData(start);
        PlayerInfoScript::SaveGR();
    }
    SetSeasonOffers(message.offers);
}
MESSAGE_HANDLER(OnLimitedOffers);

void OnLimitedOffersRefreshed(const LimitedOffersRefreshedMessage& message) {
    SetSeasonOffers(message.offers);
    OffersManager::UpdateOffers();
}
MESSAGE_HANDLER(OnLimitedOffersRefreshed);

// The amounts come in a message of their own.
void OnCurrencyConverted(const CurrencyConvertedMessage& message) {
    if (const StoreData* package = StoreDataManager::Instance().GetData(message.packageId, AllowNull)) {
        const ProposalContext context{ProposalLocationType::store, "store"};
        Analytics::TrackProposal_Gold(*package, {context, ProposalActionType::complete, -1, message.transactionId});
    }
    OffersDataManager::Instance()->DecrementStock(message.offerId);
    const Ref<OffersManager> manager = OffersManager::Instance();
    const auto season = std::ranges::find(manager->seasonOffers, message.offerId, &OffersData::ID);
    if (season == manager->seasonOffers.end()) return;
    --(*season)->stock;
    manager->seasonOffersChanged.Raise();
}
MESSAGE_HANDLER(OnCurrencyConverted);

}  // namespace

void OffersManager::OnFirstFrame() {
    StartRoutine(PushUserAttributes());
}

void OffersManager::OnProgramResumed() {
    Send_UserAttributes();
}

Routine OffersManager::PushUserAttributes() {
    while (true) {
        co_await Seconds(std::max(MiscParams::RemoteVarsOfferUA_UpdateInterval(), 1) * 60);
        Send_UserAttributes();
    }
}

void OffersManager::Send_UserAttributes() {
    if (!SessionManager::IsReady()) return;
    Analytics::TrackRemoteVarsSeenOffer(false);
    Analytics::TrackRemoteVarsPurchasedOffer(true);
}

void OffersManager::UpdateOffers(Completion updated) {
    const Ref<SessionManager> session = SessionManager::Instance();
    if (!session || !session->loadingDataFinished) return updated.Fail();
    MakeOp(GetOffersRequest(), std::move(updated))->ExecuteQuietly();
}

ServerOp OffersManager::GetSeasonStoreOffers() {
    return MakeOp(GetLimitedOffersRequest());
}

ServerOp OffersManager::RefreshSeasonStoreOffers() {
    return MakeOp(RefreshLimitedOffersRequest());
}
