#include "services/adverts/tables/QelAdNetworkAdsData.h"

#include "core/json/FieldReaders.h"

TABLE(QelAdNetworkAdsDataManager);

namespace {

constexpr std::string_view advertPlatform = "Android";

}  // namespace

void QelAdNetworkAdsData::Populate(const JsonObject& row) {
    using namespace QZUtils;
    ID = LoadString(row, "ID", "");
    Name = LoadString(row, "Name", "");
    Platform = LoadString(row, "Platform", "");
    AppID = LoadString(row, "AppID", "");
    Placement = LoadString(row, "PlacementLocation", "");
    AdUnitID = LoadString(row, "AdUnitID", "");
}

const QelAdNetworkAdsData* QelAdNetworkAdsDataManager::GetAdsData(std::string_view placement) const {
    return Find([placement](const QelAdNetworkAdsData& row) {
        return row.Platform == advertPlatform && !row.Placement.empty() && row.Placement == placement;
    });
}

std::vector<std::string> QelAdNetworkAdsDataManager::GetAllAdPlacements() const {
    std::vector<std::string> placements;
    for (const QelAdNetworkAdsData* row : GetDatabase()) {
        if (GetAdsData(row->Placement) == row) placements.push_back(row->Placement);
    }
    return placements;
}
