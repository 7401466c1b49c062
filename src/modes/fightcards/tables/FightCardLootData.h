#pragma once

#include "core/tables/DataManager.h"

/// What a won match of a fight card rolls beside its prize. The stronger its opponents, the better the tables.
class FightCardLootData : public LoadableData {
public:
    /// The ids of weight tables.
    struct Entry {
        int MinTalent = 0;
        int MaxTalent = std::numeric_limits<int>::max();
        /// Every win rolls all of these.
        std::vector<std::string> BasicPull = {};
        /// There is one box for each star.
        std::vector<std::string> LootBox = {};
    };

    /// There is always at least one.
    std::vector<Entry> Entries;

    void Populate(const JsonObject& row) override;

    /// The first entry for that talent, or else the last.
    const Entry& GetEntryForPower(int talent) const;
};

/// The rows with the same id make one loot table.
class FightCardLootDataManager : public DataManager<FightCardLootDataManager, FightCardLootData> {
public:
    FightCardLootDataManager();

private:
    void ParseRows(const JsonArray& jsonRows) override;
};
