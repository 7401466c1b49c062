/*
 * Gives each kind of obstacle its points, and lets callers find a row by the obstacle's type
 * instead of the id that keys the table.
 */
#pragma once

#include "battle/board/rules/core/ObstacleType.h"
#include "core/tables/DataManager.h"

/// What one kind of obstacle is worth.
class ObstacleData : public LoadableData {
public:
    ObstacleType obstacleType = ObstacleType::None;
    int Points = 0;

    void Populate(const JsonObject& row) override;
};

class ObstacleDataManager : public DataManager<ObstacleDataManager, ObstacleData> {
public:
    ObstacleDataManager() : DataManager("db_Obstacles.json") {}

    const ObstacleData* GetDataByObstacleType(ObstacleType obstacleType) const;
};
