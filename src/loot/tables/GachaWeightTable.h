#pragma once

#include "core/tables/DataManager.h"
#include "loot/rules/RewardEntry.h"

/// A weighted reward table, or a pool of posters and skins that such a table names as one item. The client lists what
/// it can give; the server rolls with it (see `LootRolls`).
class GachaWeightTable : public LoadableData {
public:
    /// A line of a weight table that stands for a whole pool.
    struct PoolEntry {
        const GachaWeightTable* pool = nullptr;
        int amount = 0;
        int weight = 0;
    };

    /// The lines that name an item, in file order. An entry's priority is -1 unless the designers gave one.
    std::vector<RewardEntry> WeightEntries;
    std::vector<PoolEntry> PoolEntries;
    std::vector<RewardEntry> WeightEntriesSkins;
    /// The ten highlights of `GetTopRewards`. Empty for a pool.
    std::vector<RewardEntry> TopRewards;
    /// The items, and then those of the pools. Empty for a pool.
    std::vector<RewardEntry> AllPossibleRewards;

    /// The managers build these tables across the rows of their files.
    void Populate(const JsonObject&) override {}

    /// Adds an item or a pool. Gives false, and adds nothing, for an id that is neither.
    bool AddEntry(std::string_view itemId, int amount, int weight, int priority);
    /// Fills the two display lists once all entries are in.
    void CompleteInitialization();
    /// The entries with the highest priorities. Where none has one, the rarest, with all that tie with the last.
    std::vector<RewardEntry> GetTopRewards(int max) const;
};

/// One row for each item, with a column for each table that holds it.
class GachaWeightDataManager : public DataManager<GachaWeightDataManager, GachaWeightTable> {
public:
    GachaWeightDataManager();

private:
    void ParseRows(const JsonArray& jsonRows) override;
};

class GachaPoolDataManager : public DataManager<GachaPoolDataManager, GachaWeightTable> {
public:
    GachaPoolDataManager();

private:
    void ParseRows(const JsonArray& jsonRows) override;
};
