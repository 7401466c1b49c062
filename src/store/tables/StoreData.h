#pragma once

#include <limits>

#include "core/tables/DataManager.h"
#include "core/time/DateTime.h"
#include "loot/rules/RewardEntry.h"

/// A package of the store: a currency pack for real money, or a conversion of one currency into another.
class StoreData : public LoadableData {
public:
    /// The id that stands in `CurrencyConvertFrom` for real money.
    static constexpr std::string_view realMoney = "USD";

    std::string PackageImage;
    std::string ProductID_iOS;
    /// The product id that the platform's store is asked for.
    std::string ProductID_Google;
    /// In US cents.
    int PriceInUSD = 99;
    int CurrencyCountTo = 0;
    int CurrencyCountFrom = 0;
    /// `zeroDateTime` for a package that is always offered.
    DateTime StartDate = zeroDateTime;
    /// In days; negative for no end.
    int Duration = -1;
    /// The package that this one replaces while both are active.
    std::string ReplacePackageID;
    bool HideReplacedPackage = false;
    bool ShowInCurrencyStore = false;
    bool ConversionStoreItem = false;
    std::string CurrencyConvertFrom;
    std::string CurrencyConvertTo;
    float ConversionBonusPercent = 0;
    /// One unit of each side; none for real money.
    std::optional<RewardEntry> CurrencyConvertFromReward;
    std::optional<RewardEntry> CurrencyConvertToReward;
    // These four are in the language in which the table was loaded.
    std::string Name;
    std::string Description;
    std::string UpsellText;
    std::string Tagline;
    /// Lower comes first.
    int Priority = std::numeric_limits<int>::max();
    int OriginalOrder = 0;

    void Populate(const JsonObject& row) override;

    DateTime EndDate() const;
    /// The package's rate applied to an amount, rounded toward zero; 0 when the package has no rate.
    int GetToAmount(int fromAmount) const;
    /// The price of that amount, as the game shows it and the server charges it. It is rounded up, or small amounts
    /// would be free.
    int GetFromAmount(int toAmount) const;
    /// What whole packs give when at least `toAmount` is wanted.
    int GetToAmountInSmallestMultiple(int toAmount) const;

    // A side that is real money counts in US cents.
    int GetCostCurrencyQuantity() const;
    int GetBenefitCurrencyQuantity() const;
    /// The name of what the replaced package gives, or else of what this one gives; empty for no currency.
    std::string GetCurrencyName() const;
    std::optional<std::string> GetBenefitCurrencyName() const;

    /// The store's order: by priority, then by position in the file.
    bool ComesBefore(const StoreData& other) const;
};

class StoreDataManager : public DataManager<StoreDataManager, StoreData> {
public:
    StoreDataManager();

    const StoreData* GetDataByProductID(std::string_view productId, bool forCurrencyStoreOnly) const;
    /// From `start` up to, but not including, `durationDays` later. A negative duration has no end.
    static bool IsDateTimeActive(DateTime time, DateTime start, int durationDays);
    /// The packages that the currency store shows at that time, in the store's order.
    std::vector<const StoreData*> GetActiveDataForCurrencyStore(DateTime currentTime) const;

private:
    void PostLoad() override;
};
