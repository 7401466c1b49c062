// What plays can do with the first board in the scene. docs/plays.md lists it.

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/view/BoardView.h"
#include "engine/input/HitTest.h"
#include "engine/robot/Robot.h"
#include "engine/scene/LiveComponents.h"

namespace {

constexpr float swipeSeconds = 0.1f;
constexpr float longestMove = 60;
constexpr int mostMoves = 200;
constexpr int goalWorth = 10;

BoardView& GetView() {
    const Ref<BoardView> view = FindFirst<BoardView>();
    if (!view || !view->HasGame()) Throw("There is no board");
    return *view;
}

Robot::Check IsSettled(ScriptLine&) {
    return [] {
        if (!FindFirst<BoardView>()) return "There is no board";
        return GetView().IsSettled() && !GetView().isPaused ? "" : "The board is moving or paused";
    };
}

void WaitForBoard(Robot& robot, ScriptLine& line) {
    robot.RunFrame();
    robot.WaitFor(IsSettled(line), longestMove);
}

CellIndex TakeCell(ScriptLine& line) {
    const std::string name = line.TakeWord("a cell such as C1");
    const CellIndex cell = PZGameGridCell::ParseGridCellString(name);
    if (cell == noCell) Throw("{} is no cell", name);
    return cell;
}

Vec2 GetScreenPoint(CellIndex cell) {
    const Vec2 point = GetView().GetGeometry().GetPoint(BoardGeometry::GetPlace(cell));
    return LocalToScreenPoint(GetView().GetObject(), Vec3(point, 0)).value();
}

void Touch(Robot& robot, CellIndex from, CellIndex to) {
    robot.Press(GetScreenPoint(from));
    if (to != from) robot.MoveTo(GetScreenPoint(to), swipeSeconds);
    robot.Release();
}

void TapCell(Robot& robot, ScriptLine& line) {
    const CellIndex cell = TakeCell(line);
    if (!line.TakeIf("now")) WaitForBoard(robot, line);
    Touch(robot, cell, cell);
}

void SwapCells(Robot& robot, ScriptLine& line) {
    const CellIndex from = TakeCell(line);
    const CellIndex to = TakeCell(line);
    WaitForBoard(robot, line);
    Touch(robot, from, to);
}

/// How well a copy of the game stands after this move.
int Rate(const PZGame& game, const PossibleMove& move) {
    const std::unique_ptr<PZGame> copy = game.CopyForLookAhead(0);
    copy->PlayMove(move);
    copy->RunToEnd();
    const DWGameBoard& board = copy->GetBoard();
    int rating = move.cells.GetCount() + goalWorth * board.GetPowerGems().GetCount();
    for (int goal = 0; goal < std::ssize(board.GetGoals()); ++goal) {
        rating -= 2 * goalWorth * std::max(board.GetRemainingCount(goal), 0);
    }
    return rating;
}

void PlayMoves(Robot& robot, ScriptLine& line) {
    const int sign = line.TakeIf("badly") ? -1 : 1;
    const int count = line.HasNumberNext() ? static_cast<int>(line.TakeNumber("how many")) : mostMoves;
    for (int played = 0; played < count; ++played) {
        WaitForBoard(robot, line);
        const PZGame& game = GetView().GetGame();
        if (game.GetEnding() != PZGame::Ending::Open) return;
        const PossibleMove best =
            std::ranges::max(game.GetPossibleMoves(), {}, [&](const auto& move) { return sign * Rate(game, move); });
        Touch(robot, best.from, best.to);
    }
}

}  // namespace

ROBOT_COMMAND("tap-cell", TapCell);
ROBOT_COMMAND("swap-cells", SwapCells);
ROBOT_COMMAND("play-moves", PlayMoves);
ROBOT_CONDITION("settled", IsSettled);
