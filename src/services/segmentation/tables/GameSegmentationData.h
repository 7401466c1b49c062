#pragma once

#include "core/tables/DataManager.h"

/// One variable that the segmentation service may set for a player, with the value that holds until it does.
class GameSegmentationData : public LoadableData {
public:
    std::string name;
    std::string defaultValue;
    bool isActive = false;

    void Populate(const JsonObject& row) override;
};

/// The session loads this table alone, before the log-in, so it is not on the load list.
class GameSegmentationDataManager : public DataManager<GameSegmentationDataManager, GameSegmentationData> {
public:
    GameSegmentationDataManager() : DataManager("db_SegmentationVars.json", {.required = true}) {}
};
