#pragma once

#include "core/tables/DataManager.h"

/// One size that the weapon cache can be expanded to.
class WeaponCacheLimitData : public LoadableData {
public:
    int Limit = 0;
    /// The price of reaching this size, in the tuning table's "WeaponCacheLimitExpandCurrency".
    int HCCost = 0;

    void Populate(const JsonObject& row) override;
};

class WeaponCacheLimitDataManager : public DataManager<WeaponCacheLimitDataManager, WeaponCacheLimitData> {
public:
    WeaponCacheLimitDataManager() : DataManager("db_WeaponCacheLimits.json") {}

    /// The first row in the file that is larger than `cap`, or null.
    const WeaponCacheLimitData* GetNextCap(int cap) const;
};
