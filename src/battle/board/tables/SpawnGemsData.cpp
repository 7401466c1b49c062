/*
 * Links an item's id to the name in its `BlockPrefab` column.
 */
#include "battle/board/tables/SpawnGemsData.h"

TABLE(SpawnGemsDataManager);

void SpawnGemsData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ItemID", "");
    blockTemplate = QZUtils::LoadString(row, "BlockPrefab", "");
}
