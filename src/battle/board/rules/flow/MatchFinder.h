#pragma once

#include <vector>

#include "battle/board/rules/core/CellSet.h"
#include "engine/base/EnumNames.h"

class GemMatch;
class PZGameBoard;

enum class GameMode {
    Swap2ToMatch3,  ///< swap two neighbours to make a line of three
    Tap1ToMatch2,   ///< tap a group of two or more
};
ENUM_NAMES(GameMode, Swap2ToMatch3, Tap1ToMatch2);

/// A move that the player can make: tap `from`, or swap the piece at `from` with that at `to`.
struct PossibleMove {
    /// The pieces that it matches, where they are now.
    CellSet cells;
    CellIndex from = noCell;
    /// The same as `from` for a tap.
    CellIndex to = noCell;
};

/// Finds matches and moves on the board's sets of cells. It changes nothing.
class MatchFinder {
public:
    MatchFinder(const PZGameBoard& board, GameMode gameMode) : board(board), gameMode(gameMode) {}

    /// The cells of all matches that lie on the board. A power gem is a match by itself.
    CellSet FindMatchedCells() const;
    /// Adds the cells of the match that starts at `cell` in their order: along the row, then along the column, and on
    /// from each cell that was reached. False when there is none.
    bool FindMatch(CellIndex cell, GemMatch& match) const;
    /// The match that a tap on `cell` plays: of those that hold it, the one that starts first.
    bool FindTappedMatch(CellIndex cell, GemMatch& match) const;
    /// Whether a match would lie on the board once these two pieces have changed places.
    bool WouldSwapMatch(CellIndex a, CellIndex b) const;
    void FindPossibleMoves(std::vector<PossibleMove>& moves) const;

private:
    CellSet GetMatchableCells() const;
    CellSet FindMatchedCellsAfterSwap(CellIndex a, CellIndex b) const;
    void FindTaps(std::vector<PossibleMove>& moves) const;
    void FindTapsWithRainbows(std::vector<PossibleMove>& moves) const;
    void FindSwaps(std::vector<PossibleMove>& moves) const;

    const PZGameBoard& board;
    GameMode gameMode;
};
