#include "profile/account/GRCashContract.h"

#include "core/time/LastTime.h"
#include "net/protocol/StoreRecords.h"
#include "profile/account/GRPlayerData.h"
#include "store/contracts/CashContracts.h"
#include "store/tables/CashContractData.h"
#include "ui/framework/screens/ITutorial.h"

std::optional<GRCashContract> GRCashContract::FromServer(const ContractRecord& contract) {
    const CashContractData* row = CashContractDataManager::Instance().GetData(contract.contractId, AllowNull);
    if (!row) return std::nullopt;
    return GRCashContract{.CashContractID = row->ID,
                          .data = CashContractTerms{row->NumDrops(), row->DropIntervalInHours},
                          .ContractStartTime = static_cast<uint32_t>(contract.start),
                          .LastTimeClaimed = static_cast<uint32_t>(contract.lastClaim),
                          .BagCountAlreadyClaimed = contract.claims,
                          .isActive = contract.isActive};
}

bool GRCashContract::IsReadyToStartCashContract() {
    const std::optional<GRCashContract>& running = GRPlayerData::Current().CashContract;
    if (running && !running->IsContractFinished()) return false;
    return GRCashContractOffers::Current().RemoveOffersForOwnedTokens();
}

bool GRCashContract::IsContractFinished() const {
    return !isActive || !data || BagCountAlreadyClaimed >= data->bagCount;
}

bool GRCashContract::CheckBaseBagAvailability() const {
    return Neighbour<ITutorial>().IsBlockComplete("Backstage4") && !IsContractFinished();
}

int GRCashContract::GetNextBagAvailableTime() const {
    if (IsContractFinished() || LastTimeClaimed == 0) return 0;
    const auto interval = static_cast<int64_t>(data->DropIntervalInHours * 60 * 60);
    return static_cast<int>(std::max<int64_t>(interval - QZUtils::GetSecondsSince(LastTimeClaimed), 0));
}

bool GRCashContract::IsBagReadyToOpen() const {
    return !IsContractFinished() && (BagCountAlreadyClaimed == 0 || GetNextBagAvailableTime() == 0);
}

void GRCashContract::OpenBag() {
    if (!CheckBaseBagAvailability()) return;
    LastTimeClaimed = static_cast<uint32_t>(QZUtils::EpochTime());
    ++BagCountAlreadyClaimed;
}

double GRCashContract::GetTimeSinceLastTimeClaimed() const {
    return static_cast<double>(QZUtils::EpochTime() - LastTimeClaimed);
}
