/*
 * Gives battle gems their power effects, their response to hits and the turning of line gems. A
 * gem's effect follows from its type unless SetPower has stored a combination, which holds until
 * CancelDestruction drops it. OnPlaced notes the turn count from which OnBeginTurn measures the
 * gem's age.
 */
#include "battle/board/rules/battle/DWGameBlock.h"

#include "battle/board/rules/battle/DWGameBoard.h"

namespace {

constexpr int turnsBeforeFlipping = 2;

}  // namespace

DWGameBlock* DWGameBlock::From(PZGameBlock* block) {
    return block && block->GetTemplate().blockType == BlockType::Gem ? static_cast<DWGameBlock*>(block) : nullptr;
}

PowerEffectType DWGameBlock::GetPowerEffectType(GemType gemType) {
    if (gemType == GemType::Power_ClearVertical) return PowerEffectType::ClearVertical;
    if (gemType == GemType::Power_ClearHorizontal) return PowerEffectType::ClearHorizontal;
    if (gemType == GemType::Power_ClearArea) return PowerEffectType::ClearArea3x3;
    return IsColorClearGem(gemType) ? PowerEffectType::ClearColor : PowerEffectType::None;
}

DWGameBlock::Combination DWGameBlock::GetPower() const {
    // A stored combination wins even when its effect is None, which keeps a gem that does not lead
    // its match from going off by itself.
    return combination.value_or(Combination{GetPowerEffectType(GetGemType()), GetTemplate().clearedColor});
}

bool DWGameBlock::CanBeDestroyed(const Hit& hit) const {
    return !hit.IsAdjacentMatch();
}

void DWGameBlock::CancelDestruction() {
    PZGameBlock::CancelDestruction();
    isPowerGemTriggered = false;
    // It may have been on its way to the finger.
    if (combination && IsOnBoard()) GetBoard().SwapBlocks(GetCell(), GetCell(), BoardChange::Motion::Shuffle, 0);
    combination.reset();
}

void DWGameBlock::OnPlaced() {
    madeAfterTurn = GetBoard().endedTurnCount;
}

void DWGameBlock::OnBeginTurn() {
    // A gem placed after 3 ended turns stays as it is at a count of 4 and first turns at 5, since
    // 5 - 3 = 2.
    if (!IsLineGem(GetGemType()) || GetBoard().endedTurnCount - madeAfterTurn < turnsBeforeFlipping) return;
    const bool isVertical = GetGemType() == GemType::Power_ClearVertical;
    ChangeGemType(isVertical ? GemType::Power_ClearHorizontal : GemType::Power_ClearVertical);
}
