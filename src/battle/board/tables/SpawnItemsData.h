#pragma once

#include <span>

#include "core/tables/DataManager.h"

/// A group of rewards that a level can drop onto its board. A level has several groups; a spawn item index counts
/// through the items of all of them in order.
class SpawnItemsData : public LoadableData {
public:
    struct SpawnItem {
        /// An item's id, with ":" and an amount or without.
        std::string reward;
        int weight = 1;
    };
    using Groups = std::span<const SpawnItemsData* const>;

    /// The percent chance that one drops when a spawner asks.
    float DropPct = 0;
    std::vector<SpawnItem> SpawnItems;

    void Populate(const JsonObject& row) override;

    static int GetSpawnItemsCount(Groups groups);
    /// The group that holds the item; -1 when there is no such item.
    static int GetSpawnItemsIndex(Groups groups, int spawnItemIndex);
    /// Null when there is no such item.
    static const SpawnItem* GetSpawnItemAtIndex(Groups groups, int spawnItemIndex);
};

class SpawnItemsDataManager : public DataManager<SpawnItemsDataManager, SpawnItemsData> {
public:
    SpawnItemsDataManager() : DataManager("db_SpawnItems.json") {}
};
