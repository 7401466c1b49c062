#include "profile/account/GRCashContract.h"

#include "core/time/ServerClock.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "store/IStore.h"
#include "ui/framework/screens/ITutorial.h"

std::optional<GRCashContract> GRCashContract::FromServer(const JsonObject& contract) {
    const std::string id = QZUtils::LoadString(contract, "contract", "");
    const std::optional<CashContractTerms> terms = Neighbour<IStore>().FindCashContract(id);
    if (!terms) return std::nullopt;
    return GRCashContract{.CashContractID = id,
                          .data = terms,
                          .ContractStartTime = QZUtils::LoadUint(contract, "start", 0),
                          .LastTimeClaimed = QZUtils::LoadUint(contract, "time", 0),
                          .BagCountAlreadyClaimed = QZUtils::LoadInt(contract, "claims", 0),
                          .isActive = QZUtils::LoadBool(contract, "active", false)};
}

bool GRCashContract::IsReadyToStartCashContract() {
    const std::optional<GRCashContract>& running = GRPlayerData::Current().CashContract;
    if (running && !running->IsContractFinished()) return false;
    if (GRResourceData::Current().GetAmountOfCategory(CurrencyCategoryEnum::CashContractToken) < 1) return false;
    Neighbour<IStore>().ClearCashContractOffers();
    return true;
}

bool GRCashContract::IsContractFinished() const {
    return !isActive || !data || BagCountAlreadyClaimed >= data->bagCount;
}

bool GRCashContract::CheckBaseBagAvailability() const {
    return Neighbour<ITutorial>().IsBlockComplete("Backstage4") && !IsContractFinished();
}

int GRCashContract::GetNextBagAvailableTime() const {
    if (IsContractFinished() || LastTimeClaimed == 0) return 0;
    const int64_t availableAt = LastTimeClaimed + static_cast<int64_t>(data->DropIntervalInHours * 60 * 60);
    return static_cast<int>(std::max<int64_t>(availableAt - QZUtils::EpochTime(), 0));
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
