#pragma once

#include "battle/board/rules/core/PZGameBlockObstacle.h"

/// An obstacle that brings forth the piece which its template names as "blockToSpawn".
class PZGameBlockSpawningObstacle : public PZGameBlockObstacle {
public:
    void ReadTemplate(const JsonObject& keys, const BoardContent& content) override;
    int GetSpawnCount(GemType gemType, ObstacleType obstacleType) const override;

protected:
    /// Slides one piece into a random one of these cells. False when none is given or the level's limits forbid it.
    bool SpawnInto(CellSet candidates);

private:
    const BlockTemplate* blockToSpawn = nullptr;
};
