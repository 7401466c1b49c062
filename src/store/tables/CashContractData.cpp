#include "store/tables/CashContractData.h"

#include "core/json/FieldReaders.h"
#include "core/tables/RowReferences.h"
#include "loot/tables/GrabBagData.h"
#include "profile/rules/ItemText.h"
#include "profile/tables/CurrencyData.h"

TABLE(CashContractDataManager);

namespace {

std::string LoadPicture(const JsonObject& row, std::string_view key) {
    const std::string name = QZUtils::LoadString(row, key, "");
    return name.empty() ? "" : "UI/CashContract/" + name;
}

// The first part names the bag by its token, and the others are extra items.
CashContractData::CashContractReward ReadStep(const CashContractData& contract, const JsonValue& cell) {
    const std::vector<std::string> parts =
        SplitTrimmed(cell.is_string() ? std::string(cell.get_string()) : WriteJson(cell), ',');
    if (parts.empty()) return {};
    CashContractData::CashContractReward step{
        GrabBagDataManager::Instance().GetGrabBagDataByCurrency(ItemText::GetId(parts.front()))};
    if (!step.BaseBagData) ReportUnknownId(contract, ItemText::GetId(parts.front()), "db_GrabBags.json");
    for (const std::string& part : std::span(parts).subspan(1)) {
        if (auto item = RewardEntry::TryMake(part)) step.BonusItems.push_back(std::move(*item));
    }
    return step;
}

/// A contract that is paid for must not stop at a step whose bag is unknown, so that one hands over another step's bag.
void ReplaceMissingBags(std::vector<CashContractData::CashContractReward>& steps) {
    const auto known = std::ranges::find_if(steps, std::identity(), &CashContractData::CashContractReward::BaseBagData);
    if (known == steps.end()) return;
    const GrabBagData* bag = known->BaseBagData;
    for (auto& step : steps) step.BaseBagData = step.BaseBagData ? step.BaseBagData : bag;
}

}  // namespace

void CashContractData::Populate(const JsonObject& row) {
    using namespace QZUtils;
    ID = LoadString(row, "ContractID", "");
    Currency = CurrencyDataManager::Instance().GetData(LoadString(row, "Currency", ""), AllowNull);
    DropIntervalInHours = LoadFloat(row, "DropIntervalInHours");
    NextContractID = LoadString(row, "NextContractID", "");
    NextContractTimeoutInDays = LoadFloat(row, "NextContractTimeoutInDays");
    if (const JsonArray* steps = TryLoadList(row, "Rewards"))
        for (const JsonValue& step : *steps) RewardsSchedule.push_back(ReadStep(*this, step));
    ReplaceMissingBags(RewardsSchedule);

    HostIcon = LoadPicture(row, "HostIcon");
    LastBonusTexture = LoadPicture(row, "LastBonusTexture");
    DetailsBagImage = LoadPicture(row, "DetailsBagImage");
    SideBarAttractIcon = LoadPicture(row, "SideBarAttractIcon");

    ContractName = LoadString(row, "ContractName", "");
    SpeechTextDescription = LoadString(row, "SpeechTextDescription", "");
    SpeechTextDropComing = LoadString(row, "SpeechTextDropComing", "");
    SpeechTextFinal = LoadString(row, "SpeechTextFinal", "");
    TitleEveryDrop = LoadString(row, "TitleEveryDrop", "");
    DescriptionEveryDrop = LoadString(row, "DescriptionEveryDrop", "");
    TitleFirstDrop = LoadString(row, "TitleFirstDrop", "");
    DescriptionFirstDrop = LoadString(row, "DescriptionFirstDrop", "");
    TitleLastDrop = LoadString(row, "TitleLastDrop", "");
    DescriptionLastDrop = LoadString(row, "DescriptionLastDrop", "");
    DropReceivedText = LoadString(row, "DropReceivedText", "");
    TotalBagCountText = LoadString(row, "TotalBagCountText", "");
    DiscountText = LoadString(row, "DiscountText", "");
}

CashContractDataManager::CashContractDataManager() : DataManager("db_CashContract.json") {
    AddRewardTables(*this);
    AddDependency(GrabBagDataManager::Instance());
}

const CashContractData* CashContractDataManager::GetFromCurrencyId(std::string_view currencyId) const {
    return Find([&](const CashContractData& row) { return row.Currency && row.Currency->ID == currencyId; });
}
