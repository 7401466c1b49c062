#pragma once

#include "core/tables/DataManager.h"

/// What the game's data says of one feature gate.
class FeatureGateData : public LoadableData {
public:
    bool isActive = false;
    /// The table alone decides, whatever the player's segment says.
    bool isFinal = false;

    void Populate(const JsonObject& row) override;
};

/// Loads before every other table, because the gates decide which of those are wanted.
class FeatureGateDataManager : public DataManager<FeatureGateDataManager, FeatureGateData> {
public:
    FeatureGateDataManager()
        : DataManager("db_FeatureGates.json", {.required = true, .stage = TableStage::FeatureGates}) {}
};
