/*
 * Answers whether a form's group is listed with a bundle of the Character type.
 */
#include "superstars/tables/lineups/RequiredWrestlerData.h"

#include "core/json/EnumReaders.h"
#include "superstars/tables/WrestlerData.h"

TABLE(RequiredWrestlerDataManager);

void RequiredWrestlerData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "WrestlerIDPrefix", "");
    AssetBundleType = QZUtils::LoadEnum(row, "BundleType", AssetBundleAssetType::None);
}

bool RequiredWrestlerDataManager::IsRequiredWrestler(const WrestlerData& form) const {
    // A row of another type, such as Poster, does not count even when its group matches. A form
    // without a group id is turned away before the search.
    return !form.SSGroupID.empty() && Find([&](const RequiredWrestlerData& row) {
        return row.AssetBundleType == AssetBundleAssetType::Character && row.ID == form.SSGroupID;
    });
}
