#pragma once

#include "core/tables/DataManager.h"

/// What one placement asks the advertising network for.
class QelAdNetworkAdsData : public LoadableData {
public:
    std::string Name;
    std::string Platform;
    /// The game's own id with the network.
    std::string AppID;
    std::string Placement;
    /// Placements with the same unit share a loaded video.
    std::string AdUnitID;

    void Populate(const JsonObject& row) override;
};

/// All placements that there are. The rows of other platforms do not count.
class QelAdNetworkAdsDataManager : public DataManager<QelAdNetworkAdsDataManager, QelAdNetworkAdsData> {
public:
    QelAdNetworkAdsDataManager() : DataManager("db_Ads.json") {}

    /// Null for a placement that this platform does not have.
    const QelAdNetworkAdsData* GetAdsData(std::string_view placement) const;
    /// Each of them once, in the order of the file.
    std::vector<std::string> GetAllAdPlacements() const;
};
