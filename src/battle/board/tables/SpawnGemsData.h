#pragma once

#include "core/tables/DataManager.h"

/// The template of the piece that carries an item, by the item's id.
class SpawnGemsData : public LoadableData {
public:
    std::string blockTemplate;

    void Populate(const JsonObject& row) override;
};

class SpawnGemsDataManager : public DataManager<SpawnGemsDataManager, SpawnGemsData> {
public:
    SpawnGemsDataManager() : DataManager("db_SpawnGems.json") {}
};
