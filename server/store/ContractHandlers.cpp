// A cash contract begins with its token, and then pays out one bag in every interval.

#include "core/time/LastTime.h"
#include "loot/rules/LootRolls.h"
#include "loot/rules/RewardRecords.h"
#include "net/protocol/LootRecords.h"
#include "net/protocol/StoreRecords.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"
#include "store/tables/CashContractData.h"

namespace {

/// The player's latest contract, which stays when it has finished.
struct StoredContract {
    static constexpr std::string_view stateKey = "contract";
    std::optional<ContractRecord> latest;

    void Describe(WireFields& f) { f("latest", latest); }
};

const CashContractData* FindRow(const std::optional<ContractRecord>& contract) {
    return contract ? CashContractDataManager::Instance().GetData(contract->contractId, AllowNull) : nullptr;
}

bool IsRunning(const std::optional<ContractRecord>& contract) {
    const CashContractData* row = FindRow(contract);
    return row && contract->isActive && contract->claims < row->NumDrops();
}

ContractOfferRecords MakeOffers(const std::optional<ContractRecord>& latest) {
    ContractOfferRecords offers;
    if (IsRunning(latest)) return offers;
    for (const CashContractData* row : CashContractDataManager::Instance().GetDatabase()) offers[row->ID] = {};
    const CashContractData* finished = FindRow(latest);
    if (!finished || !offers.contains(finished->NextContractID)) return offers;
    const auto timeout = static_cast<int64_t>(finished->NextContractTimeoutInDays * 24 * 60 * 60);
    const int64_t expires = latest->lastClaim + timeout;
    if (QZUtils::GetSecondsLeft(expires, timeout) > 0)
        offers[finished->NextContractID] = {.isRenewal = true, .expires = expires};
    return offers;
}

ContractInfoMessage GetPlayerCashContracts(Call& call, const GetPlayerCashContractsRequest&) {
    const std::optional<ContractRecord>& latest = call.State<StoredContract>().latest;
    return {IsRunning(latest) ? std::vector{*latest} : std::vector<ContractRecord>(), MakeOffers(latest)};
}
HANDLER(GetPlayerCashContracts);

ContractStartedMessage StartCashContract(Call& call, const StartCashContractRequest& request) {
    std::optional<ContractRecord>& latest = call.State<StoredContract>().latest;
    const CashContractData* row = CashContractDataManager::Instance().GetFromCurrencyId(request.currencyId);
    if (!row) Refuse(ErrorCode::UnknownId);
    if (IsRunning(latest)) Refuse(ErrorCode::NotNow);
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("use", "contract");
    player.Charge(request.currencyId, 1);
    latest = {.contractId = row->ID, .start = QZUtils::EpochTime()};
    return {*latest};
}
HANDLER(StartCashContract);

ContractClaimedMessage ClaimCashContractRewards(Call& call, const ClaimCashContractRewardsRequest& request) {
    std::optional<ContractRecord>& contract = call.State<StoredContract>().latest;
    if (!IsRunning(contract) || contract->contractId != request.contractId) Refuse(ErrorCode::NotNow);
    const CashContractData& row = *FindRow(contract);
    const bool isDue = QZUtils::GetSecondsSince(contract->lastClaim) >= row.GetDropIntervalInSeconds();
    if (contract->claims > 0 && !isDue) Refuse(ErrorCode::NotNow);

    const CashContractData::CashContractReward& step = row.RewardsSchedule[contract->claims++];
    contract->lastClaim = QZUtils::EpochTime();
    contract->isActive = contract->claims < row.NumDrops();
    std::vector<RewardEntry> items =
        step.BaseBagData ? LootRolls::RollBag(*step.BaseBagData) : std::vector<RewardEntry>();
    items.insert(items.end(), step.BonusItems.begin(), step.BonusItems.end());
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("rewards", "contract");
    BagsOpenedMessage opened;
    for (const RewardEntry& item : items) opened.items.push_back(WriteJson(RewardRecords::Write(player.Grant(item))));
    call.Send(opened);
    return {*contract};
}
HANDLER(ClaimCashContractRewards);

}  // namespace
