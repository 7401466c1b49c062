/*
 * Reads a tile's id and its points, 0 by default.
 */
#include "battle/board/tables/TileData.h"

TABLE(TileDataManager);

void TileData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "TileID", "");
    Points = QZUtils::LoadInt(row, "Points", 0);
}
