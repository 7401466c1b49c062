#include "store/contracts/CashContracts.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/base/WhenDone.h"
#include "engine/scene/World.h"
#include "frontend/home/HomeSteps.h"
#include "frontend/home/MainMenuController.h"
#include "frontend/home/MainMenuStackRoot.h"
#include "loot/rules/RewardRecords.h"
#include "mail/notifications/IReminders.h"
#include "net/api/ServerCallNode.h"
#include "net/api/StateRequests.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/LootRecords.h"
#include "net/protocol/StoreRecords.h"
#include "profile/PlayerInfoScript.h"
#include "profile/tables/CurrencyData.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "store/StoreEvents.h"
#include "store/offers/OffersDataManager.h"
#include "store/tables/CashContractData.h"
#include "store/tables/StoreData.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"

STATE_REQUEST(GetPlayerCashContractsRequest);

namespace {

using ContractOffer = GRCashContractOffers::ContractOffer;

struct ChangedEvent : Event<> {};

std::optional<GRCashContract>& GetRunning() {
    return GRPlayerData::Current().CashContract;
}

void TellChange(const std::optional<ContractOfferRecords>& offers) {
    if (offers) GRCashContractOffers::Current().SyncData(*offers);
    if (const Ref<MainMenuController> home = MainMenuController::Instance()) home->UpdateOffers();
    CashContracts::Changed().Raise();
}

void UpdateRunning(const ContractRecord& record) {
    if (const std::optional<GRCashContract> contract = GRCashContract::FromServer(record)) GetRunning() = contract;
}

template <class Message>
void OnContracts(const Message& message) {
    GetRunning().reset();
    for (const ContractRecord& record : message.contracts) {
        if (!GetRunning()) UpdateRunning(record);
    }
    TellChange(message.offers);
}

[[maybe_unused]] const bool listHandlersAreKnown = MessageHandlers::Add(OnContracts<ContractInfoMessage>) &&
                                                   MessageHandlers::Add(OnContracts<ContractsDeletedMessage>) &&
                                                   MessageHandlers::Add(OnContracts<ContractsFinishedMessage>);

void OnContractStarted(const ContractStartedMessage& message) {
    UpdateRunning(message.contract);
    TellChange(ContractOfferRecords());
}
MESSAGE_HANDLER(OnContractStarted);

void OnContractExpedited(const ContractExpeditedMessage& message) {
    UpdateRunning(message.contract);
    TellChange(message.offers);
}
MESSAGE_HANDLER(OnContractExpedited);

void OnContractClaimed(const ContractClaimedMessage& message) {
    const GRCashContract before = GetRunning().value_or(GRCashContract());
    UpdateRunning(message.contract);
    if (!GetRunning()) return;
    Analytics::TrackCashContractClaim(before, *GetRunning());
    TellChange({});
}
MESSAGE_HANDLER(OnContractClaimed);

void RemindOfContract(IReminders& reminders) {
    const std::optional<GRCashContract>& running = GetRunning();
    if (running && !running->IsContractFinished())
        reminders.Add(running->GetNextBagAvailableTime(), DisableNotificationType::CashContractBagReady,
                      "!!LOCAL_PUSH_CASHCONTRACT_BAG_READY");
}
REMINDERS(RemindOfContract);

using CashContracts::ForceRefreshCashContract;
AT_HOME(Arrival, 10, ForceRefreshCashContract);

void AnnounceContract(Outcome started) {
    if (started != Outcome::Done || !GetRunning()) return;
    const CashContractData* contract = CashContractDataManager::Instance().GetData(GetRunning()->CashContractID);
    const std::string name = QelLocalization::Get(contract->ContractName);
    SimplePopupController::Instance()->ShowMessage("!!CASH_CONTRACT_NEW_TITLE",
                                                   FillText("!!CASH_CONTRACT_NEW_BODY", {{"contract_name", name}}));
}

/// The answer is a `ContractClaimedMessage`, and beside it stands what the bag has held.
class ClaimOp final : public QZServerOpPostJson {
public:
    /// Some servers leave it out.
    BagsOpenedMessage opened;

    explicit ClaimOp(const ClaimCashContractRewardsRequest& request)
        : QZServerOpPostJson(request.path, RequestAccess::Session, ContractClaimedMessage::type,
                             RequestForm::Of(request)) {}

private:
    void ReadReply(const Envelope& reply) override {
        if (const YKMessageResponse* message = reply.Find(BagsOpenedMessage::type))
            opened = message->Read<BagsOpenedMessage>();
        reply.Read<ContractClaimedMessage>();  // This throws without it.
    }
};

}  // namespace

const CashContractData* ContractOffer::GetContractData() const {
    return CashContractDataManager::Instance().GetData(contractId, AllowNull);
}

int ContractOffer::GetTimeLeft() const {
    return static_cast<int>(
        std::clamp<int64_t>(expireTime == 0 ? INT32_MAX : expireTime - QZUtils::EpochTime(), 0, INT32_MAX));
}

bool ContractOffer::IsSoldAs(const StoreData* package) const {
    const CashContractData* contract = GetContractData();
    return package && contract && contract->Currency && package->CurrencyConvertTo == contract->Currency->ID;
}

OfferPtr ContractOffer::findActiveOfferData() const {
    if (GetTimeLeft() < 1) return nullptr;
    for (const OfferPtr& offer : OffersDataManager::Instance()->GetOffers()) {
        if (offer->OfferType != OfferTypeEnum::CashContract || !IsSoldAs(offer->GetPackage())) continue;
        if (OffersDataManager::IsActive(*offer) && GameSegmentationManager::Instance().IsOfferActive(offer->ID))
            return offer;
    }
    return nullptr;
}

GRCashContractOffers& GRCashContractOffers::Current() {
    return WorldService<GRCashContractOffers>();
}

void GRCashContractOffers::SyncData(const ContractOfferRecords& offers) {
    ClearOffers();
    for (const auto& [contractId, offer] : offers) validOffers.push_back({contractId, offer.isRenewal, offer.expires});
    RemoveOffersForOwnedTokens();
    std::ranges::stable_partition(validOffers, &ContractOffer::isRenewal);
}

bool GRCashContractOffers::RemoveOffersForOwnedTokens() {
    const bool holdsToken = GRResourceData::Current().GetAmountOfCategory(CurrencyCategoryEnum::CashContractToken) > 0;
    if (holdsToken) ClearOffers();
    return holdsToken;
}

const ContractOffer* GRCashContractOffers::Find(const std::function<bool(const ContractOffer&)>& matches) const {
    const auto found = std::ranges::find_if(validOffers, matches);
    return found == validOffers.end() ? nullptr : &*found;
}

bool GRCashContractOffers::IsOfferValid(const OffersData& offer) const {
    if (offer.OfferType != OfferTypeEnum::CashContract) return true;
    const ContractOffer* contract = GetOffer(offer);
    return contract && contract->GetTimeLeft() > 0;
}

const ContractOffer* GRCashContractOffers::GetOffer(const OffersData& offer) const {
    return Find([&](const ContractOffer& contract) { return contract.IsSoldAs(offer.GetPackage()); });
}

const ContractOffer* GRCashContractOffers::GetOffer(std::string_view contractId) const {
    return Find([&](const ContractOffer& contract) { return contract.contractId == contractId; });
}

const ContractOffer* GRCashContractOffers::FindRenewalOffer() const {
    return Find([](const ContractOffer& contract) { return contract.isRenewal && contract.GetTimeLeft() > 0; });
}

const ContractOffer* GRCashContractOffers::FindAnyValidOffer() const {
    return Find([](const ContractOffer& contract) { return contract.findActiveOfferData() != nullptr; });
}

Event<>& CashContracts::Changed() {
    return WorldService<ChangedEvent>();
}

ServerOp CashContracts::GetPlayerCashContracts() {
    return MakeOp(GetPlayerCashContractsRequest());
}

void CashContracts::CashContractTryAutoConsumeToken(Completion started) {
    const CashContractData* contract = CashContractDataManager::Instance().Find([](const CashContractData& row) {
        return row.Currency && GRResourceData::Current().GetCurrencyAmount(row.Currency->ID) > 0;
    });
    if (!contract || !GRCashContract::IsReadyToStartCashContract()) return started.Fail();
    GRResourceData::Current().OnGoingTransactionSubType = contract->ID;
    const auto op = MakeOp(StartCashContractRequest{contract->Currency->ID}, std::move(started));
    // The player has not asked for it, and would be told again each time that he comes home.
    op->tellsRefusal = false;
    op->ExecuteBlocking();
}

void CashContracts::ForceRefreshCashContract() {
    if (!Neighbour<ITutorial>().IsFTUEComplete()) return;
    const auto startContract = [] { CashContractTryAutoConsumeToken(Completion(AnnounceContract)); };
    ServerCallNode::Queue("CashContract_DataGet", GetPlayerCashContracts(), WhenDone(startContract));
}

void CashContracts::RefreshCashContractInfo() {
    if (MainMenuStackRoot::IsTop()) ForceRefreshCashContract();
}

Routine CashContracts::Claim(std::optional<std::vector<RewardEntry>>* rewards) {
    if (!GetRunning()) co_return;
    GRResourceData::Current().OnGoingTransactionSubType = GetRunning()->CashContractID;
    const auto op = std::make_shared<ClaimOp>(ClaimCashContractRewardsRequest{GetRunning()->CashContractID});
    co_await op->SendAndBlock();
    if (!op->succeeded) co_return;
    rewards->emplace();
    for (const std::string& item : op->opened.items) {
        const std::optional<RewardEntry> reward = RewardRecords::Read(ParseJson(item).value_or(ToWire(item)));
        if (reward) (*rewards)->push_back(*reward);
    }
}
