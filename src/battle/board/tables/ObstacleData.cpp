/*
 * Reads the obstacle rows and searches them by type, since their key is the obstacle's id.
 */
#include "battle/board/tables/ObstacleData.h"

#include "core/json/EnumReaders.h"

TABLE(ObstacleDataManager);

void ObstacleData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ObstacleID", "");
    obstacleType = QZUtils::LoadEnum(row, "ObstacleType", ObstacleType::None);
    // The fallback is 1000, not the 0 that the field starts with.
    Points = QZUtils::LoadInt(row, "Points", 1000);
}

const ObstacleData* ObstacleDataManager::GetDataByObstacleType(ObstacleType obstacleType) const {
    return Find([&](const ObstacleData& obstacle) { return obstacle.obstacleType == obstacleType; });
}
