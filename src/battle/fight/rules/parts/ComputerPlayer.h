#pragma once

#include <deque>

#include "battle/board/rules/flow/MatchFinder.h"

class MoveRunner;
struct Fight;

/// The computer's decisions for the side whose turn it is: it may tag, then uses the moves that the scorers rank
/// highest, and then taps a group.
class ComputerPlayer {
public:
    ComputerPlayer(Fight& fight, const MoveRunner& runner) : fight(fight), runner(runner) {}

    void OnBeginTurn() { usedSlots = 0; }
    void ConsiderTag();
    /// The slot of the move to use now, after it has chosen the target for it; -1 for none. No move comes twice in one
    /// turn, so moves that charge each other cannot keep a turn open for ever.
    int ChooseMove();
    /// The board accepts moves.
    PossibleMove ChooseTap();
    /// It taps these cells in their order, each if it is in a group by then, before it chooses by itself again.
    void QueueForcedAIMove(CellIndex cell) { forcedAIMoves.push_back(cell); }

private:
    Fight& fight;
    const MoveRunner& runner;
    /// One bit for each slot.
    unsigned usedSlots = 0;
    std::deque<CellIndex> forcedAIMoves;
};
