#include "battle/board/rules/flow/BoardScript.h"

#include <algorithm>

#include "battle/board/rules/core/PZGameBoard.h"

namespace {

template <class Value>
Value TakeFront(std::vector<Value>& queue) {
    const Value front = queue.front();
    queue.erase(queue.begin());
    return front;
}

}  // namespace

void BoardScript::ForceSpawnGemType(GemType gemType, std::function<bool()> isDone, int playerIndex) {
    forceGemType = gemType;
    isForcingDone = std::move(isDone);
    forceGemTypePlayerIndex = playerIndex;
}

GemType BoardScript::TakeNextGemType(int playerIndex) {
    if (forceGemType != GemType::None && (forceGemTypePlayerIndex < 0 || forceGemTypePlayerIndex == playerIndex)) {
        if (!isForcingDone || !isForcingDone()) return forceGemType;
        forceGemType = GemType::None;
    }
    return gemSpawnQueue.empty() ? GemType::None : TakeFront(gemSpawnQueue);
}

void BoardScript::OnSwapBlocks(CellIndex from, CellIndex to, int teamIndex, int turnIndex) {
    const auto found = std::ranges::find_if(forcedGemsAfterMove, [&](const ForcedGemsAfterMoveInfo& info) {
        const bool isThisMove =
            (info.from == from && info.to == to) || (info.reversible && info.from == to && info.to == from);
        return isThisMove && info.teamIndex == teamIndex && info.turnIndex == turnIndex;
    });
    if (found == forcedGemsAfterMove.end()) return;
    gemSpawnQueue.insert(gemSpawnQueue.begin(), found->spawnedGems.begin(), found->spawnedGems.end());
    forcedGemsAfterMove.erase(found);
}

CellIndex BoardScript::PickRandomGridCell(CellSet cells, BoardRandom& random) {
    const CellIndex forced = forcePickedGridCells.empty() ? noCell : TakeFront(forcePickedGridCells);
    return cells.Contains(forced) ? forced : random.PickCell(cells);
}

bool BoardScript::ForcePlayMove(const PZGameBoard& board, std::span<const CellIndex> cells,
                                bool onlyAllowTappingOnFirst) {
    onlyAllowTappingOnFirstGridCell = onlyAllowTappingOnFirst;
    for (const CellIndex cell : cells) {
        if (const PZGameBlock* block = board.GetBlock(cell)) forcedPlayBlocks.push_back(block->GetSerial());
    }
    return IsForcingMove();
}

bool BoardScript::AllowsTouching(BlockSerial block) const {
    if (!IsForcingMove()) return true;
    if (onlyAllowTappingOnFirstGridCell) return block == forcedPlayBlocks.front();
    return std::ranges::count(forcedPlayBlocks, block) > 0;
}
