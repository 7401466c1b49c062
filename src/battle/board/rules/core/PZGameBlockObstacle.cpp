/*
 * Wears an obstacle down blow by blow: the cell, its tile and `OnObstacleDamage` can each refuse a
 * blow before the counter drops, and the base class is asked to destroy the piece once nothing is
 * left.
 */
#include "battle/board/rules/core/PZGameBlockObstacle.h"

#include <utility>

#include "battle/board/rules/battle/DWGameBoard.h"

void PZGameBlockObstacle::ReadTemplate(const JsonObject& keys, const BoardContent& content) {
    PZGameBlock::ReadTemplate(keys, content);
    weaknesses = GetTemplate().ReadWeaknesses();
}

bool PZGameBlockObstacle::DestroyBlock(const Hit& hit) {
    if (!IsOnBoard()) return false;
    const PZGameGridCell& home = *GetBoard().GetGridCell(GetCell());
    if (!home.AllowDestroyBlock(hit) || !home.CanBeMatched() || !OnObstacleDamage(hit)) return false;
    // A negative starting counter skips the counting, so the first accepted blow goes straight to
    // the base class.
    if (startingCounter < 0) return PZGameBlock::DestroyBlock(hit);

    counter = std::max(counter - 1, 0);
    // From 2, one blow leaves 1 and returns false; the next reaches 0 and asks the base class.
    if (counter == 0 && PZGameBlock::DestroyBlock(hit)) return true;
    if (IsOnBoard()) GetBoard().Record(BoardChange::Kind::Damaged, *this).cause = hit.type;
    return false;
}

BoardLook PZGameBlockObstacle::GetLook() const {
    BoardLook look = PZGameBlock::GetLook();
    look.color = weaknesses.adjacentMatchGemType;
    look.pose = pose;
    return look;
}

void PZGameBlockObstacle::Pose(const char* name) {
    if (std::exchange(pose, name) != name) ShowChange();
}
