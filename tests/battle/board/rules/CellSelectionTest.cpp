#include "battle/board/rules/powers/CellSelection.h"

#include <gmock/gmock.h>

namespace {

using enum CellSelection::Shape;

const CellSet board = CellSet::OfArea(0, 0, 7, 9);

TEST(CellSelection, RowsAreCountedWholeAndASecondTapTakesOneAway) {
    CellSelection selection(board, Rows, 2);
    for (const CellIndex cell : {CellAt(2, 5), CellAt(4, 3), CellAt(1, 1)}) selection.Toggle(cell);
    EXPECT_THAT(selection.GetPicks(), testing::ElementsAre(CellSet::OfArea(0, 5, 7, 1), CellSet::OfArea(0, 3, 7, 1)));
    EXPECT_TRUE(selection.IsComplete());

    selection.Toggle(CellAt(6, 5));
    EXPECT_EQ(selection.GetCells(), CellSet::OfArea(0, 3, 7, 1));
}

TEST(CellSelection, TheOneAreaStaysOnTheBoard) {
    CellSelection selection(board, Area, 3, 3, 3);
    selection.Toggle(CellAt(6, 8));
    selection.Toggle(CellAt(0, 0));
    EXPECT_EQ(selection.GetCells(), CellSet::OfArea(4, 6, 3, 3));
}

TEST(CellSelection, ALimitBeyondTheBoardIsMetByAllOfIt) {
    CellSelection selection(board, Columns, 20);
    for (int column = 0; column < 7; ++column) {
        EXPECT_FALSE(selection.IsComplete());
        selection.Toggle(CellAt(column, 4));
    }
    EXPECT_TRUE(selection.IsComplete());
}

}  // namespace
