#pragma once

#include <limits>
#include <optional>

#include "battle/fight/rules/abilities/GemPlan.h"
#include "battle/fight/rules/abilities/computer/TrialBoard.h"

/// Picks the cells of one move for the computer, one after the other. It offers only picks that the selection accepts.
class CellChoice {
public:
    /// Both outlive it, and the board stays at rest meanwhile.
    CellChoice(const ScriptCall& call, const GemPlan& plan) : call(call), plan(plan), trial(call) {}

    /// The cell that makes the next pick; `noCell` when none is left.
    CellIndex Pick(const CellSelection& selection);

    /// How many neighbours share the cell's colour: 10 for each at an edge, and 5 for each at a corner.
    static int Calc2MatchPriority(const PZGameBoard& board, CellIndex cell);

private:
    /// A group that could be tapped, by the cells in which its gems lie now.
    struct Match {
        CellSet cells;
        int priority = 0;
    };
    /// What could be tapped now, and what the target could tap after the owner's best tap.
    struct Outlook {
        CellSet bestMatch;
        std::vector<Match> ownMatches;
        std::vector<Match> opponentMatches;
    };

    CellIndex PickAny(CellSet cells) const;
    /// One of the cells with the highest score, by chance among equals.
    template <class Score>
    CellIndex PickBest(CellSet cells, Score score) const;
    CellIndex PickToDestroy(CellSet open, const CellSelection& selection) const;
    CellIndex PickToRecolor(CellSet open, const CellSelection& selection) const;
    CellIndex PickToShuffle(CellSet open, const CellSelection& selection) const;

    // CellChoice.Modifiers.cpp
    CellIndex PickToModify(CellSet open);
    CellIndex PickByModifier(CellSet free);
    CellIndex PickInOpponentsMatch(CellSet free);
    CellIndex PickInLesserMatch(CellSet free);
    int64_t ScorePosition(CellIndex cell);
    const Outlook& GetOutlook();
    std::vector<Match> GetOpponentMatchList(CellSet bestMatch) const;
    static int GetMatchPriorityForGem(CellIndex cell, const std::vector<Match>& matches);

    const ScriptCall& call;
    const GemPlan& plan;
    const TrialBoard trial;
    std::optional<Outlook> outlook;
};

template <class Score>
CellIndex CellChoice::PickBest(CellSet cells, Score score) const {
    CellSet best;
    int64_t highest = std::numeric_limits<int64_t>::min();
    for (const CellIndex cell : cells) {
        const int64_t value = score(cell);
        if (value > highest) best = {};
        if (value >= highest) best |= CellSet::Of(cell);
        highest = std::max(highest, value);
    }
    return PickAny(best);
}
