#pragma once

#include <span>

#include "core/tables/DataManager.h"
#include "loot/rules/RewardEntry.h"

/// A group of rewards that a level can drop onto its board. A level has several groups; a spawn item index counts
/// through the items of all of them in order.
class SpawnItemsData : public LoadableData {
public:
    struct SpawnItem {
        RewardEntry reward;
        int weight = 1;
    };
    using Groups = std::span<const SpawnItemsData* const>;

    /// The percent chance that one drops when a spawner asks.
    float DropPct = 0;
    std::vector<SpawnItem> SpawnItems;

    void Populate(const JsonObject& row) override;
    bool HasAnySpawnItems() const { return !SpawnItems.empty(); }

    static int GetSpawnItemsCount(Groups groups);
    /// The group that holds the item; -1 when there is no such item.
    static int GetSpawnItemsIndex(Groups groups, int spawnItemIndex);
    /// Null when there is no such item.
    static const SpawnItem* GetSpawnItemAtIndex(Groups groups, int spawnItemIndex);
};

class SpawnItemsDataManager : public DataManager<SpawnItemsDataManager, SpawnItemsData> {
public:
    SpawnItemsDataManager();

    /// The group that the tuning values name for levels that name none; null when there is no such row.
    const SpawnItemsData* GetDefaultSpawnItems() const;
};
