#pragma once

#include <vector>

#include "battle/board/rules/core/BoardChange.h"
#include "engine/base/Math.h"

/// Where a piece is at any time of the board's clock, by what the record has told of it. Places are column and row.
class BlockMotion {
public:
    void Rest(CellIndex newCell);
    /// One leg, down to `to`. A piece that is still falling keeps its speed.
    void Fall(Vec2 from, CellIndex to, double time, double landingTime);
    /// A shuffle whirls around `middle`.
    void Glide(const BoardChange& change, Vec2 middle);

    /// Where it rests, or will.
    CellIndex GetCell() const { return cell; }
    double GetEndTime() const { return endTime; }
    bool IsFalling() const { return isFall; }
    Vec2 GetPlace(double time) const;

private:
    Vec2 GetFallingPlace(double time) const;
    Vec2 GetGlidingPlace(float share) const;

    CellIndex cell = noCell;
    bool isFall = false;
    BoardChange::Motion motion{};
    Vec2 whirlCenter{0};
    /// From where it started to the end of each leg.
    std::vector<Vec2> path;
    double startTime = 0;
    double endTime = 0;
};
