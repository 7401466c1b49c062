#pragma once

#include "core/tables/DataManager.h"

/// What the tile with this template name is worth.
class TileData : public LoadableData {
public:
    int Points = 0;

    void Populate(const JsonObject& row) override;
};

class TileDataManager : public DataManager<TileDataManager, TileData> {
public:
    TileDataManager() : DataManager("db_Tiles.json") {}
};
