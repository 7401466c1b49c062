/*
 * Reads groups of weighted rewards and treats several groups as one continuous list. An index into
 * that list is resolved by counting the items of the groups before it.
 */
#include "battle/board/tables/SpawnItemsData.h"

#include <fmt/core.h>

#include "core/params/MiscParams.h"

TABLE(SpawnItemsDataManager);

void SpawnItemsData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    DropPct = QZUtils::LoadFloat(row, "a0");
    // Numbers start at 1 and the first missing one ends the list, so entries after a gap are not
    // read.
    for (int number = 1; row.contains(fmt::format("e{}", number)); ++number) {
        if (auto reward = CreateRewardEntry(*this, QZUtils::LoadString(row, fmt::format("e{}", number))))
            SpawnItems.push_back({std::move(*reward), QZUtils::LoadInt(row, fmt::format("f{}", number), 1)});
    }
}

int SpawnItemsData::GetSpawnItemsCount(Groups groups) {
    int count = 0;
    for (const SpawnItemsData* group : groups) count += static_cast<int>(group->SpawnItems.size());
    return count;
}

int SpawnItemsData::GetSpawnItemsIndex(Groups groups, int spawnItemIndex) {
    for (int group = 0; spawnItemIndex >= 0 && group < std::ssize(groups); ++group) {
        // With groups of 3 and 2 items, index 4 fails 4 < 3 but passes 4 < 5, which gives group 1.
        if (spawnItemIndex < GetSpawnItemsCount(groups.first(group + 1))) return group;
    }
    return -1;
}

const SpawnItemsData::SpawnItem* SpawnItemsData::GetSpawnItemAtIndex(Groups groups, int spawnItemIndex) {
    const int group = GetSpawnItemsIndex(groups, spawnItemIndex);
    if (group < 0) return nullptr;
    // Index 4 less the 3 items of group 0 is item 1 of group 1.
    return &groups[group]->SpawnItems[spawnItemIndex - GetSpawnItemsCount(groups.first(group))];
}

SpawnItemsDataManager::SpawnItemsDataManager() : DataManager("db_SpawnItems.json") {
    AddRewardTables(*this);
}

const SpawnItemsData* SpawnItemsDataManager::GetDefaultSpawnItems() const {
    return GetData(MiscParams::DefaultSpawnTable(), AllowNull);
}
