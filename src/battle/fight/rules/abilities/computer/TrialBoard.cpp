#include "battle/fight/rules/abilities/computer/TrialBoard.h"

#include "battle/board/rules/powers/PowerGems.h"
#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/FightRules.h"
#include "battle/fight/rules/abilities/ScriptCall.h"
#include "battle/fight/rules/abilities/computer/AILevelData.h"

namespace {

/// A gem that lasts is expected to lie for this many turns.
constexpr int expectedTurns = 3;
/// These are in gems: what a countdown or a trap does, and what a held wrestler gives for a submission gem.
constexpr int scriptWorth = 4;
constexpr int escapeWorth = 10;

}  // namespace

int CellScores::Sum(CellSet cells) const {
    int sum = 0;
    for (const CellIndex cell : cells) sum += ofCell[cell];
    return sum;
}

TrialBoard::TrialBoard(const ScriptCall& call)
    : game(call.fight.game),
      modified(game.GetBoard().GetModifiedGems(GemModifier::None)),
      sides{Appraise(call.owner), Appraise(call.GetTarget())},
      looksAhead(AILevelData::GetAILookaheadLevel(call.owner) > 0) {
    for (const GemType color : gemColors) byColor[GetGemSlot(color)] = game.GetBoard().GetCellsOf(color);
}

// A point of charge is worth as much as its gem's damage, while a move of that colour has room for it.
TrialBoard::Side TrialBoard::Appraise(const PlayerState& player) {
    Side side{&player, static_cast<int>(player.Type)};
    for (const GemType color : gemColors) side.damage[GetGemSlot(color)] = FightRules::GetGemDamage(player, color);
    for (const std::optional<AbilityState>& move : player.AbilitySet) {
        if (!move || move->CalcRemainingFillAmount() < 1 || !IsColoredGem(move->Item.Form->CostType)) continue;
        const int slot = GetGemSlot(move->Item.Form->CostType);
        side.charge[slot] = side.damage[slot];
    }
    return side;
}

void TrialBoard::Recolor(CellSet cells, GemType color) {
    cells &= game.GetBoard().GetColoredGems();
    for (CellSet& gems : byColor) gems -= cells;
    if (IsColoredGem(color)) byColor[GetGemSlot(color)] |= cells;
}

int TrialBoard::Sum(CellSet cells, const std::array<int, gemColors.size()>& perGem) const {
    int sum = 0;
    for (size_t slot = 0; slot < byColor.size(); ++slot) {
        if (cells.Overlaps(byColor[slot])) sum += (cells & byColor[slot]).GetCount() * perGem[slot];
    }
    return sum;
}

int TrialBoard::GetDamage(CellSet cells, Who who) const {
    const Side& side = sides[who];
    int damage = Sum(cells - modified, side.damage);
    for (const CellIndex cell : (cells & modified)) {
        const int times = GemModifiers::GetYield(*game.GetBoard().GetBlock(cell), side.index).damage;
        damage += times * Sum(CellSet::Of(cell), side.damage);
    }
    return damage;
}

CellSet TrialBoard::AddReach(CellSet cells, const Side& side) const {
    const PZGameBoard& board = game.GetBoard();
    for (const CellIndex cell : (cells & board.GetPowerGems())) {
        cells |= PowerGems::GetPowerGemTargets(game, DWGameBlock::From(board.GetBlock(cell))->GetPower(), cell);
    }
    for (const CellIndex cell : (cells & modified)) {
        cells |= GemModifiers::GetReach(board.GetBlock(cell)->GetGemModifier(side.index), cell);
    }
    return cells;
}

int TrialBoard::GetMatchPriority(CellSet cells, Who who) const {
    const Side& side = sides[who];
    if (looksAhead) cells = AddReach(cells, side);
    int priority = Sum(cells, side.damage) + Sum(cells, side.charge);
    for (const CellIndex cell : (cells & modified)) {
        const PZGameBlock& gem = *game.GetBoard().GetBlock(cell);
        const Mark mark{gem.GetModifier()->kind, gem.counter, gem.ownerPlayerIndex};
        // The computer does not peek at the traps that are laid for it.
        if (mark.modifier == GemModifier::Trap && mark.ownerIndex != side.index) continue;
        if (gem.GetGemModifier(side.index) != GemModifier::None) priority += GetClearingBonus(cell, mark, side);
        priority -= GetLastingWorth(cell, mark, side);
    }
    return priority;
}

int TrialBoard::GetClearingBonus(CellIndex cell, const Mark& mark, const Side& side) const {
    const GemYield yield = GemModifiers::GetYield(mark.modifier, mark.strength);
    const int damage = Sum(CellSet::Of(cell), side.damage);
    if (mark.modifier == GemModifier::Immobile || mark.modifier == GemModifier::Reinforced) return -damage;
    return (yield.damage - 1) * damage + (yield.charge - 1) * Sum(CellSet::Of(cell), side.charge) + yield.healing +
           2 * yield.stolenHealth;
}

int TrialBoard::GetLastingWorth(CellIndex cell, const Mark& mark, const Side& side) const {
    using enum GemModifier;
    const int gemWorth = Sum(CellSet::Of(cell), side.damage);
    const int sign = mark.ownerIndex == side.index ? 1 : -1;
    switch (mark.modifier) {
    case Strike:
    case Block: return sign * mark.strength * expectedTurns;
    case Charge: return sign * mark.strength * gemWorth * expectedTurns;
    case Countdown:
    case Trap: return sign * gemWorth * scriptWorth;
    case Submission: return side.player->inSubmission ? -gemWorth * escapeWorth : 0;
    default: return 0;
    }
}

CellSet TrialBoard::FindBestMatch() const {
    CellSet best;
    int highest = std::numeric_limits<int>::min();
    for (const PossibleMove& move : game.GetPossibleMoves()) {
        const int priority = GetMatchPriority(move.cells);
        if (priority <= highest) continue;
        highest = priority;
        best = move.cells;
    }
    return best;
}

CellScores TrialBoard::ScoreRecoloring(CellSet cells, GemType color) const {
    CellScores scores;
    if (!IsColoredGem(color)) return scores;
    const int slot = GetGemSlot(color);
    const int gemWorth = sides[Owner].damage[slot] + sides[Owner].charge[slot];
    for (const CellIndex cell : (cells & game.GetBoard().GetColoredGems())) {
        scores.ofCell[cell] = gemWorth * (looksAhead ? CellSet::Of(cell).Flood(byColor[slot]).GetCount() : 1);
    }
    return scores;
}

CellScores TrialBoard::CalcGemModifierPriority(CellSet cells, const GemMark& placed) const {
    CellScores scores;
    const GemModifierData* data = GemModifierDataManager::GetDataByModifier(placed.modifier);
    if (!data) return scores;
    const Mark mark{placed.modifier, GetWholeNumber(placed.param2, placed.modifier == GemModifier::Multiplier ? 2 : 1),
                    placed.ownerPlayerIndex};
    const auto score = [&](CellIndex cell, const Side& side) {
        const int lasting = GetLastingWorth(cell, mark, side);
        if (!data->AffectsPlayer(side.index, mark.ownerIndex)) return lasting;
        return lasting + GetClearingBonus(cell, mark, side) +
               Sum(GemModifiers::GetReach(mark.modifier, cell), side.damage);
    };
    for (const CellIndex cell : (cells & game.GetBoard().GetColoredGems())) {
        const int own = score(cell, sides[Owner]);
        scores.ofCell[cell] = sides[Owner].player->IsHeld() ? own : std::max(own, -score(cell, sides[Target]));
    }
    return scores;
}
