#include "store/tables/StoreData.h"

#include "core/text/QelLocalization.h"
#include "profile/tables/CurrencyData.h"

TABLE(StoreDataManager);

namespace {

int Saturate(int64_t amount) {
    return static_cast<int>(
        std::clamp<int64_t>(amount, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

/// In whole numbers, because in floats three packs of 5 for 21 would cost 62.
int Scale(int amount, int numerator, int denominator) {
    return denominator == 0 ? 0 : Saturate(int64_t{amount} * numerator / denominator);
}

std::optional<RewardEntry> MakeUnit(const StoreData& package, const std::string& itemId) {
    if (itemId.empty() || itemId == StoreData::realMoney) return std::nullopt;
    return CreateRewardEntry(package, itemId + ":1");
}

}  // namespace

void StoreData::Populate(const JsonObject& row) {
    using namespace QZUtils;
    ID = LoadString(row, "PackageID", "");
    PackageImage = LoadString(row, "PackageImage", "");
    ProductID_iOS = LoadString(row, "ProductID_iOS", "");
    ProductID_Google = LoadString(row, "ProductID_Google", "");
    PriceInUSD = LoadInt(row, "PriceInUSDForAnalytics", PriceInUSD);
    CurrencyCountTo = LoadInt(row, "CurrencyCountTo", 0);
    CurrencyCountFrom = LoadInt(row, "CurrencyCountFrom", 0);
    StartDate = LoadDateTime(row, "StartDate");
    Duration = LoadInt(row, "Duration", Duration);
    ReplacePackageID = LoadString(row, "ReplacePackageID", "");
    HideReplacedPackage = LoadBool(row, "HideReplacedPackage", false);
    ShowInCurrencyStore = LoadBool(row, "ShowInCurrencyStore", false);
    ConversionStoreItem = LoadBool(row, "Conversion", false);
    const bool isForMoney = !ConversionStoreItem && !ProductID_Google.empty();
    CurrencyConvertFrom = LoadString(row, "Convert_Currency_From", isForMoney ? realMoney : "");
    CurrencyConvertTo = LoadString(row, "Convert_Currency_To", "");
    ConversionBonusPercent = LoadFloat(row, "Conversion_Bonus");
    CurrencyConvertFromReward = MakeUnit(*this, CurrencyConvertFrom);
    CurrencyConvertToReward = MakeUnit(*this, CurrencyConvertTo);
    Name = LoadLocalizedString(row, "Name", "");
    Description = LoadLocalizedString(row, "Description", "");
    UpsellText = LoadLocalizedString(row, "UpsellText", "");
    Tagline = LoadLocalizedString(row, "Tagline", "");
    Priority = LoadInt(row, "Priority", Priority);
}

DateTime StoreData::EndDate() const {
    constexpr DateTime lastDate = std::chrono::sys_days(std::chrono::year(9999) / 12 / 31);
    return Duration < 0 ? lastDate : std::min(StartDate + std::chrono::days(Duration), lastDate);
}

int StoreData::GetToAmount(int fromAmount) const {
    return Scale(fromAmount, CurrencyCountTo, CurrencyCountFrom);
}

int StoreData::GetFromAmount(int toAmount) const {
    if (CurrencyCountTo <= 0) return 0;
    return Saturate((int64_t{toAmount} * CurrencyCountFrom + CurrencyCountTo - 1) / CurrencyCountTo);
}

int StoreData::GetToAmountInSmallestMultiple(int toAmount) const {
    if (CurrencyCountTo <= 0) return 0;
    const int64_t packs = int64_t{toAmount / CurrencyCountTo} + (toAmount % CurrencyCountTo > 0);
    return Saturate(packs * CurrencyCountTo);
}

int StoreData::GetCostCurrencyQuantity() const {
    return CurrencyConvertFrom == realMoney ? PriceInUSD : CurrencyCountFrom;
}

int StoreData::GetBenefitCurrencyQuantity() const {
    return CurrencyConvertTo == realMoney ? PriceInUSD : CurrencyCountTo;
}

std::string StoreData::GetCurrencyName() const {
    const StoreData* replaced = StoreDataManager::Instance().GetData(ReplacePackageID, AllowNull);
    const std::optional<std::string> name = replaced ? replaced->GetBenefitCurrencyName() : std::nullopt;
    return name ? *name : GetBenefitCurrencyName().value_or("");
}

std::optional<std::string> StoreData::GetBenefitCurrencyName() const {
    const CurrencyData* currency = CurrencyDataManager::Instance().GetData(CurrencyConvertTo, AllowNull);
    return currency ? std::optional(currency->CurrencyName()) : std::nullopt;
}

bool StoreData::ComesBefore(const StoreData& other) const {
    return std::tie(Priority, OriginalOrder) < std::tie(other.Priority, other.OriginalOrder);
}

StoreDataManager::StoreDataManager() : DataManager("db_StoreData.json") {
    AddRewardTables(*this);
}

void StoreDataManager::PostLoad() {
    int position = 0;
    for (const StoreData* package : GetDatabase()) Edit(package).OriginalOrder = position++;
}

const StoreData* StoreDataManager::GetDataByProductID(std::string_view productId, bool forCurrencyStoreOnly) const {
    return Find([&](const StoreData& package) {
        return package.ProductID_Google == productId && (package.ShowInCurrencyStore || !forCurrencyStoreOnly);
    });
}

bool StoreDataManager::IsDateTimeActive(DateTime time, DateTime start, int durationDays) {
    return time >= start && (durationDays < 0 || time < start + std::chrono::days(durationDays));
}

std::vector<const StoreData*> StoreDataManager::GetActiveDataForCurrencyStore(DateTime currentTime) const {
    const std::vector<const StoreData*> active = FindAll([&](const StoreData& package) {
        return package.ShowInCurrencyStore && GetData(package.ID, AllowNull) == &package &&
               (package.StartDate == zeroDateTime ||
                IsDateTimeActive(currentTime, package.StartDate, package.Duration));
    });
    std::vector<const StoreData*> shown = active;
    for (const StoreData* package : active) {
        if (package->HideReplacedPackage && package->ReplacePackageID != package->ID)
            std::erase(shown, GetData(package->ReplacePackageID, AllowNull));
    }
    std::ranges::sort(shown, [](const StoreData* a, const StoreData* b) { return a->ComesBefore(*b); });
    return shown;
}
