/*
 * Reads the sizes of the weapon cache with their prices and finds the next size above a given one.
 */
#include "inventory/tables/WeaponCacheLimitData.h"

#include "core/json/FieldReaders.h"
#include "core/json/TextValues.h"

TABLE(WeaponCacheLimitDataManager);

void WeaponCacheLimitData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "lmt");
    // The limit doubles as the row's ID, so it is parsed from that text.
    Limit = QZUtils::ParseInvariant<int>(ID);
    HCCost = QZUtils::LoadInt(row, "cost");
}

const WeaponCacheLimitData* WeaponCacheLimitDataManager::GetNextCap(int cap) const {
    for (const WeaponCacheLimitData* row : GetDatabase()) {
        // With rows 50, 100 and 150, a cap of 100 gives 150 and a cap of 150 gives null.
        if (row->Limit > cap) return row;
    }
    return nullptr;
}
