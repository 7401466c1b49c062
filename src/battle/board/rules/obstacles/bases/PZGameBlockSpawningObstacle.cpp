/*
 * Looks up the piece to spawn once, when the template is read, and puts it on the board whenever a
 * derived obstacle offers cells for it.
 */
#include "battle/board/rules/obstacles/bases/PZGameBlockSpawningObstacle.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/obstacles/bases/ObstacleKeys.h"

void PZGameBlockSpawningObstacle::ReadTemplate(const JsonObject& keys, const BoardContent& content) {
    PZGameBlockObstacle::ReadTemplate(keys, content);
    blockToSpawn = ObstacleKeys::LoadBlockTemplate(keys, "blockToSpawn", content);
}

int PZGameBlockSpawningObstacle::GetSpawnCount(GemType gemType, ObstacleType obstacleType) const {
    // The -1 is a mark and not a number of pieces, so callers must not add it up.
    return blockToSpawn && blockToSpawn->model->MatchesType(gemType, obstacleType) ? -1 : 0;
}

bool PZGameBlockSpawningObstacle::SpawnInto(CellSet candidates) {
    // These checks come before the draw, so PickCell never gets an empty set and a refused spawn
    // uses no random number.
    if (!blockToSpawn || candidates.IsEmpty() || GetGame().GetSpawnLimits().IsProhibited(*blockToSpawn)) return false;
    return GetBoard().SpawnBlock(*blockToSpawn, GetBoard().random.PickCell(candidates), GetCell()) != nullptr;
}
