// What plays can do with the first board in the scene. docs/plays.md lists it.

#include "battle/board/rules/flow/LookAhead.h"
#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/view/BoardView.h"
#include "engine/input/HitTest.h"
#include "engine/robot/Robot.h"
#include "engine/scene/LiveComponents.h"

namespace {

constexpr float swipeSeconds = 0.1f;
constexpr float longestMove = 60;
// Used when the script names no number; a decided game ends the loop sooner.
constexpr int mostMoves = 200;

BoardView& GetView() {
    const Ref<BoardView> view = FindFirst<BoardView>();
    if (!view || !view->HasGame()) Throw("There is no board");
    return *view;
}

// The check returns the reason why it does not hold yet, or an empty text once it does. It finds
// the view anew at each call, as the board may come or go while the robot waits.
Robot::Check IsSettled(ScriptLine&) {
    return [] {
        const Ref<BoardView> view = FindFirst<BoardView>();
        if (!view || !view->HasGame()) return "There is no board";
        return view->IsSettled() && !view->isPaused ? "" : "The board is moving or paused";
    };
}

void WaitForBoard(Robot& robot, ScriptLine& line) {
    // Gives an earlier touch a frame to take effect, or the board might still look settled from
    // before it.
    robot.RunFrame();
    robot.WaitFor(IsSettled(line), longestMove);
}

CellIndex TakeCell(ScriptLine& line) {
    const std::string name = line.TakeWord("a cell such as C1");
    const CellIndex cell = PZGameGridCell::ParseGridCellString(name);
    if (cell == noCell) Throw("{} is no cell", name);
    return cell;
}

// Goes from cell to place, to the view's own space, to the screen; `BoardInput::FindCell` goes the
// same way back.
Vec2 GetScreenPoint(CellIndex cell) {
    const Vec2 point = GetView().GetGeometry().GetPoint(BoardGeometry::GetPlace(cell));
    return LocalToScreenPoint(GetView().GetObject(), Vec3(point, 0)).value();
}

void Touch(Robot& robot, CellIndex from, CellIndex to) {
    robot.Press(GetScreenPoint(from));
    // Equal cells make a tap. Otherwise the finger slides, and `BoardInput` swaps before it
    // reaches the other cell.
    if (to != from) robot.MoveTo(GetScreenPoint(to), swipeSeconds);
    robot.Release();
}

void TapCell(Robot& robot, ScriptLine& line) {
    const CellIndex cell = TakeCell(line);
    // With "now" the tap may land on a moving board, where `BoardInput` can let it wait.
    if (!line.TakeIf("now")) WaitForBoard(robot, line);
    Touch(robot, cell, cell);
}

void SwapCells(Robot& robot, ScriptLine& line) {
    const CellIndex from = TakeCell(line);
    const CellIndex to = TakeCell(line);
    WaitForBoard(robot, line);
    Touch(robot, from, to);
}

bool IsDecided(const PZGame& game) {
    return game.GetBoard().AreAllGoalsCompleted() || game.GetEnding() != PZGame::Ending::Open;
}

/// The player may move, or never will again.
Robot::Check IsMoveDue(ScriptLine& line) {
    return [isSettled = IsSettled(line)]() -> std::string {
        const Ref<BoardView> view = FindFirst<BoardView>();
        // Asked first, so that a decided game ends the wait even while pieces still move or the
        // board is paused.
        if (view && view->HasGame() && IsDecided(view->GetGame())) return "";
        // An empty reason also proves that the view exists, which the next line relies on.
        if (std::string why = isSettled(); !why.empty()) return why;
        return view->GetGame().CanAcceptUserInput() ? "" : "The board accepts no move";
    };
}

/// A lesson may allow only one move.
PossibleMove FindMove(PZGame& game, bool playsBadly) {
    // From and to are the same cell, so the forced move is played as a tap. If its block is no
    // longer on the board, the search below decides.
    if (game.GetScript().IsForcingMove()) {
        const PZGameBlock* allowed = game.GetBoard().FindBlock(game.GetScript().GetForcedMoveBlocks().front());
        if (allowed) return {.from = allowed->GetCell(), .to = allowed->GetCell()};
    }
    return playsBadly ? LookAhead::FindWorstMove(game) : LookAhead::FindBestMove(game, LookAhead::toWin);
}

void PlayMoves(Robot& robot, ScriptLine& line) {
    // The order of the words matters: "play-moves badly 5" plays up to five bad moves.
    const bool playsBadly = line.TakeIf("badly");
    const int count = line.HasNumberNext() ? static_cast<int>(line.TakeNumber("how many")) : mostMoves;
    for (int played = 0; played < count; ++played) {
        robot.RunFrame();
        robot.WaitFor(IsMoveDue(line), longestMove);
        // Fetched anew for each move, since the wait before it runs frames in which another game
        // may be shown.
        PZGame& game = GetView().GetGame();
        if (IsDecided(game)) return;
        const PossibleMove move = FindMove(game, playsBadly);
        Touch(robot, move.from, move.to);
    }
}

}  // namespace

ROBOT_COMMAND("tap-cell", TapCell);
ROBOT_COMMAND("swap-cells", SwapCells);
ROBOT_COMMAND("play-moves", PlayMoves);
ROBOT_CONDITION("settled", IsSettled);
