#pragma once

#include "core/tables/DataManager.h"

class CurrencyData;
class SkinVisualData;

/// Another look for a wrestler, which the player can buy or win.
class SkinData : public LoadableData {
public:
    std::string SSGroupID;
    int DisplayOrder = 0;
    /// This is never null, because a row that names no look is refused.
    const SkinVisualData* SkinVisual = nullptr;
    /// A skin that is not for sale has no currency.
    const CurrencyData* Currency = nullptr;
    int Cost = 0;
    /// What the player gets in place of a second copy.
    const CurrencyData* DuplicateRewardCurrency = nullptr;
    int DuplicateRewardValue = 0;

    void Populate(const JsonObject& row) override;
};

class SkinDataManager : public DataManager<SkinDataManager, SkinData> {
public:
    SkinDataManager();

    using DataManager::Find;
    using DataManager::FindAll;
    const SkinData* Find(const SkinVisualData& skinVisual) const;
    std::vector<const SkinData*> FindAll(std::string_view ssGroupID) const;

    /// This is empty for a group that has no skins.
    std::string GetSkinBoostGroupID(std::string_view ssGroupID) const;
    /// Whether `first` is listed before `second`. Looks without a skin come first.
    static bool SortByDisplayOrder(const SkinVisualData* first, const SkinVisualData* second);
};

/// A boost that a wrestler earns by collecting looks.
class SkinBoostsData : public LoadableData {
public:
    std::string SkinBoostGroupID;
    /// The looks that it takes, the default one included.
    int SkinCount = 1;
    std::string BoostID;

    void Populate(const JsonObject& row) override;
};

class SkinBoostsDataManager : public DataManager<SkinBoostsDataManager, SkinBoostsData> {
public:
    SkinBoostsDataManager() : DataManager("db_SkinBoosts.json") {}

    std::vector<const SkinBoostsData*> GetBoostsOfGivenBoostGroupID(std::string_view boostGroupID) const;
};
