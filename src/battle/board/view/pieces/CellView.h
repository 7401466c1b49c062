#pragma once

#include "battle/board/view/pieces/LookView.h"

/// Shows what lies on a cell besides its piece: a tile, or the turntable of a group whose top left cell it is.
class CellView : public LookView {
public:
    /// From the entry that lays it.
    void Begin(const BoardChange& change);

    CellIndex GetCell() const { return cell; }
    /// How large a piece is shown while it is on this tile.
    float GetPieceScale() const { return pieceScale; }
    void Animate(const BoardGeometry& geometry, double time);

private:
    CellIndex cell = noCell;
    float pieceScale = 1;
    /// Its flight from the cell that sent it.
    Vec2 startPlace{0};
    double startTime = 0;
    double arrivalTime = 0;
};
