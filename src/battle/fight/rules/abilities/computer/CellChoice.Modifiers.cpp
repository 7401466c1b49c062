#include <algorithm>

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/abilities/ScriptCall.h"
#include "battle/fight/rules/abilities/computer/CellChoice.h"

CellIndex CellChoice::PickToModify(CellSet open) {
    const PZGameBoard& board = call.GetBoard();
    const GemModifier modifier = plan.effect.mark.modifier;
    const CellSet receivers = open & GemModifiers::GetReceivers(board, modifier);
    const CellSet free = receivers - board.GetModifiedGems(GemModifier::None, call.GetOwnerIndex());
    if (const CellIndex cell = PickByModifier(free); cell != noCell) return cell;
    for (const CellSet pass : {free, receivers - board.GetModifiedGems(modifier, call.GetOwnerIndex()), receivers}) {
        if (!pass.IsEmpty()) return PickAny(pass);
    }
    return PickAny(open);
}

CellIndex CellChoice::PickByModifier(CellSet free) {
    using enum GemModifier;
    switch (plan.effect.mark.modifier) {
    case Multiplier: return (trial.FindBestMatch() & free).GetFirst();
    case Immobile:
    case Reinforced: return PickInOpponentsMatch(free);
    case RandomColor: return PickInLesserMatch(free);
    // These work for as long as they lie, so they go where nobody is likely to tap.
    case Charge:
    case Strike:
    case Block:
    case Countdown:
        return PickBest(free - GetOutlook().bestMatch, [this](CellIndex cell) { return -ScorePosition(cell); });
    case Trap:
    case HealthSteal:
    case Heal: return PickBest(free - GetOutlook().bestMatch, [this](CellIndex cell) { return ScorePosition(cell); });
    default: return noCell;
    }
}

// An immobile gem spoils the target's best group. Each of his groups is reinforced once, at its cheapest gem.
CellIndex CellChoice::PickInOpponentsMatch(CellSet free) {
    const bool isImmobile = plan.effect.mark.modifier == GemModifier::Immobile;
    const CellSet reinforced = call.GetBoard().GetModifiedGems(GemModifier::Reinforced, call.GetOwnerIndex());
    const std::vector<Match>& matches = GetOutlook().opponentMatches;
    CellSet cells;
    for (const Match& match : matches) {
        if (isImmobile || !match.cells.Overlaps(reinforced)) cells |= match.cells & free;
    }
    return PickBest(cells, [&](CellIndex cell) {
        return isImmobile ? GetMatchPriorityForGem(cell, matches) : -trial.GetMatchPriority(CellSet::Of(cell));
    });
}

CellIndex CellChoice::PickInLesserMatch(CellSet free) {
    const CellSet spared = trial.FindBestMatch() | call.GetBoard().GetModifiedGems(GemModifier::RandomColor);
    for (const PossibleMove& move : call.fight.game.GetPossibleMoves()) {
        if (!move.cells.Overlaps(spared) && move.cells.Overlaps(free)) return (move.cells & free).GetFirst();
    }
    return noCell;
}

/// How likely the gem is to be cleared soon; for a healing gem, by its owner rather than by his target.
int64_t CellChoice::ScorePosition(CellIndex cell) {
    const PZGameBoard& board = call.GetBoard();
    const LevelBoardDef& level = board.GetLevel();
    const bool heals =
        plan.effect.mark.modifier == GemModifier::Heal || plan.effect.mark.modifier == GemModifier::HealthSteal;
    const int own = trial.GetDamage(CellSet::Of(cell));
    const int other = trial.GetDamage(CellSet::Of(cell), TrialBoard::Target);

    int64_t score = heals ? 10 * (own - other) : 10 * other + own;
    score += level.gridHeight - 1 - GetRow(cell);
    if (GetRow(cell) == level.topRow) score += 10;
    if (GetColumn(cell) == 0 || GetColumn(cell) == level.gridWidth - 1) score -= 3;
    const int64_t wanted = GetMatchPriorityForGem(cell, GetOutlook().opponentMatches);
    score += wanted < 1 ? Calc2MatchPriority(board, cell) : (heals ? -200 : 200) * wanted;
    score += int64_t{1000} * GetMatchPriorityForGem(cell, GetOutlook().ownMatches);
    return score + board.GetCellsOf(board.GetBlock(cell)->GetGemType()).GetCount() - 1;
}

int CellChoice::Calc2MatchPriority(const PZGameBoard& board, CellIndex cell) {
    const PZGameBlock* block = board.GetBlock(cell);
    if (!block) return 0;
    const CellSet own = CellSet::Of(cell);
    const CellSet alike = ((own.GetSurroundings() - own) & board.GetOccupiedCells()).Where([&](CellIndex neighbor) {
        return DoBlockColorsMatch(block->GetGemType(), board.GetBlock(neighbor)->GetGemType());
    });
    return 5 * (alike.GetCount() + (alike & own.GetNeighbors()).GetCount());
}

int CellChoice::GetMatchPriorityForGem(CellIndex cell, const std::vector<Match>& matches) {
    const auto found = std::ranges::find_if(matches, [cell](const Match& match) { return match.cells.Contains(cell); });
    return found == matches.end() ? 0 : std::max(found->priority, 0);
}

const CellChoice::Outlook& CellChoice::GetOutlook() {
    if (outlook) return *outlook;
    outlook = {trial.FindBestMatch()};
    for (const PossibleMove& move : call.fight.game.GetPossibleMoves()) {
        outlook->ownMatches.push_back({move.cells, trial.GetMatchPriority(move.cells)});
    }
    if (!outlook->bestMatch.IsEmpty()) outlook->opponentMatches = GetOpponentMatchList(outlook->bestMatch);
    return *outlook;
}

// The copy guesses which gems will drop in, and only those that lie on the board now are listed.
std::vector<CellChoice::Match> CellChoice::GetOpponentMatchList(CellSet bestMatch) const {
    const PZGame& game = call.fight.game;
    const std::unique_ptr<PZGame> copy = game.CopyForLookAhead(game.GetBoard().GetRevision());
    copy->AcceptMoves();
    copy->Tap(bestMatch.GetFirst());
    copy->RunToEnd();

    std::vector<Match> matches;
    for (const PossibleMove& move : copy->GetPossibleMoves()) {
        CellSet cells;
        for (const CellIndex cell : move.cells) {
            const PZGameBlock* gem = game.GetBoard().FindBlock(copy->GetBoard().GetBlock(cell)->GetSerial());
            if (gem) cells |= CellSet::Of(gem->GetCell());
        }
        if (!cells.IsEmpty()) matches.push_back({cells, trial.GetMatchPriority(cells, TrialBoard::Target)});
    }
    return matches;
}
