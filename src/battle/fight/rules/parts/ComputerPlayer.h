#pragma once

#include <deque>

#include "battle/board/rules/flow/MatchFinder.h"

class MoveRunner;
struct Fight;

/// The computer's decisions for the side whose turn it is: it may tag, then chooses a target and uses up to two moves,
/// those that the scorers rank highest, and then taps a group.
class ComputerPlayer {
public:
    ComputerPlayer(Fight& fight, const MoveRunner& runner) : fight(fight), runner(runner) {}

    void OnBeginTurn();
    void ConsiderTag();
    /// The slot of the move to use now; -1 for none. The first choice of a turn also chooses the target. No move comes
    /// twice in one turn.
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
    int movesLeft = 0;
    bool hasChosenTarget = false;
    std::deque<CellIndex> forcedAIMoves;
};
