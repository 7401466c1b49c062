// What lessons do on the board of a level or a fight.

#include <climits>

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/BoardLighting.h"
#include "battle/board/view/pieces/BlockView.h"
#include "engine/scene/World.h"
#include "tutorial/TutorialController.h"
#include "tutorial/TutorialTargets.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "tutorial/tables/TutorialState.h"

namespace {

Ref<BoardView> FindBoard() {
    const Ref<BoardView> view = FindFirst<BoardView>();
    return view && view->HasGame() ? view : nullptr;
}

/// Reads column and row in turns. A single last value is left out.
std::vector<CellIndex> ReadCells(const TutorialArguments& arguments) {
    std::vector<CellIndex> cells;
    for (int i = 0; i + 1 < arguments.GetCount(); i += 2) {
        const int column = arguments.GetInt(i);
        const int row = arguments.GetInt(i + 1);
        const Ref<BoardView> view = FindBoard();
        const bool isInGrid = column >= 0 && row >= 0 && column < maxGridSize && row < maxGridSize;
        if (view && isInGrid && view->GetGame().GetBoard().GetGridCell(CellAt(column, row)))
            cells.push_back(CellAt(column, row));
    }
    return cells;
}

enum class ForcedMove { TapFirst, TapAny, Swipe };

/// Returns false while the player cannot make the move.
bool TryForcePlay(const std::vector<CellIndex>& cells, ForcedMove kind) {
    const bool onlyFirst = kind == ForcedMove::TapFirst;
    const Ref<BoardView> view = FindBoard();
    if (!view || !view->GetGame().CanAcceptUserInput() ||
        !view->GetGame().GetScript().ForcePlayMove(view->GetGame().GetBoard(), cells, onlyFirst))
        return false;
    const auto isForcing = [view] { return view && view->HasGame() && view->GetGame().GetScript().IsForcingMove(); };
    const std::vector<BlockSerial> blocks = view->GetGame().GetScript().GetForcedMoveBlocks();
    const bool isTap = kind != ForcedMove::Swipe || blocks.size() == 1;
    const auto pieces = std::make_shared<TutorialTargets>([=] {
        TutorialTargets::Things things;
        for (const BlockSerial block : blocks) {
            const Ref<BlockView> piece = view ? view->FindBlockView(block) : nullptr;
            if (piece) things.push_back(piece->GetObject());
            if (isTap && piece) break;
        }
        return things;
    });

    TutorialController& tutorial = *TutorialController::Instance();
    ITutorialPanel& panel = Neighbour<ITutorialPanel>();
    tutorial.HoldForStep(Hold([=] {
        if (isForcing()) view->GetGame().GetScript().CancelForcedMove();
    }));
    tutorial.HoldForStep(isTap ? panel.PointAt(pieces, {}, [] {}) : panel.ShowSwipe(pieces));
    tutorial.AdvanceWhen([=] { return !isForcing(); });
    return true;
}

Routine ForcePlayWhenPossible(std::vector<CellIndex> cells, ForcedMove kind) {
    while (!TryForcePlay(cells, kind)) co_await NextFrame();
}

/// Until the player has made the move, only these pieces answer to touch. The hand shows him which.
void ForcePlay(std::vector<CellIndex> cells, ForcedMove kind) {
    const RoutineHandle trying = World::StartRoutine(ForcePlayWhenPossible(std::move(cells), kind));
    TutorialController::Instance()->HoldForStep(Hold([trying] { trying.Stop(); }));
}

void ForcePlayMove(const TutorialArguments& arguments) {
    const bool hasFlag = arguments.GetCount() % 2 == 1;
    const bool onlyFirst = hasFlag && arguments.GetBool(arguments.GetCount() - 1);
    ForcePlay(ReadCells(arguments), onlyFirst ? ForcedMove::TapFirst : ForcedMove::Swipe);
}

/// "3,5": the first move that matches so many pieces, if there is one. A single number is the exact size.
const PossibleMove* FindMatch(const TutorialArguments& arguments) {
    const Ref<BoardView> view = FindBoard();
    if (!view) return nullptr;
    const int smallest = arguments.GetInt(0);
    const int largest = arguments.GetInt(1, smallest);
    for (const PossibleMove& move : view->GetGame().GetPossibleMoves()) {
        const int size = move.cells.GetCount();
        if (size >= smallest && size <= largest) return &move;
    }
    return nullptr;
}

void ForcePlayMatch(const TutorialArguments& arguments) {
    const PossibleMove* move = FindMatch(arguments);
    if (!move) return;
    if (move->from != move->to) return ForcePlay({move->from}, ForcedMove::TapFirst);
    std::vector<CellIndex> cells{move->from};
    for (const CellIndex cell : move->cells - CellSet::Of(move->from)) cells.push_back(cell);
    ForcePlay(cells, ForcedMove::TapAny);
}

/// A piece of the biggest group, while the player can move.
TutorialTargets::Things FindBiggestMatch(std::string_view) {
    const Ref<BoardView> view = FindBoard();
    if (!view || !view->GetGame().CanAcceptUserInput() || !view->IsSettled()) return {};
    const std::vector<PossibleMove>& moves = view->GetGame().GetPossibleMoves();
    const auto biggest =
        std::ranges::max_element(moves, {}, [](const PossibleMove& move) { return move.cells.GetCount(); });
    const Ref<BlockView> piece = biggest == moves.end() ? nullptr : view->FindBlockViewAt(biggest->from);
    return piece ? TutorialTargets::Things{piece->GetObject()} : TutorialTargets::Things();
}

const TutorialTargetKeywords boardTargets{{"biggest_match", FindBiggestMatch}};

CellSet FindLastSpawnedGem() {
    const Ref<BoardView> view = FindBoard();
    const PZGameBlock* gem = view ? view->GetGame().GetLastSpawnedBlock() : nullptr;
    return gem ? CellSet::Of(gem->GetCell()) : CellSet();
}

CellSet FindObstacles() {
    const Ref<BoardView> view = FindBoard();
    return view ? view->GetGame().GetBoard().GetNonGems() : CellSet();
}

void ForcePlayFirst(CellSet cells) {
    if (!cells.IsEmpty()) ForcePlay({cells.GetFirst()}, ForcedMove::TapFirst);
}

void ForcePlayLastSpawnedGem(const TutorialArguments&) {
    ForcePlayFirst(FindLastSpawnedGem());
}

void ForcePlayObstacleGem(const TutorialArguments&) {
    ForcePlayFirst(FindObstacles());
}

/// Until the lesson ends, or the next move is made.
void Highlight(CellSet cells) {
    const Ref<BoardLighting> lighting = FindFirst<BoardLighting>();
    if (!lighting) return;
    TutorialController::Instance()->HoldForLesson("cells", Hold([lighting] {
                                                      if (lighting) lighting->HighlightTutorialGridCells(false);
                                                  }));
    lighting->HighlightTutorialGridCells(true, cells);
}

void HighlightGridCells(const TutorialArguments& arguments) {
    CellSet cells;
    for (const CellIndex cell : ReadCells(arguments)) cells |= CellSet::Of(cell);
    Highlight(cells);
}

void HighlightLastSpawnedGem(const TutorialArguments&) {
    if (FindBoard()) Highlight(FindLastSpawnedGem());
}

void HighlightObstacleGems(const TutorialArguments&) {
    const CellSet obstacles = FindObstacles();
    if (!obstacles.IsEmpty()) Highlight(obstacles);
}

void UnhighlightGridCells(const TutorialArguments&) {
    TutorialController::Instance()->ReleaseForLesson("cells");
}

void PauseTime(const TutorialArguments&) {
    TutorialController::Instance()->HoldForLesson("time", World::GetClock().HoldTimeScale(0));
}

void UnpauseTime(const TutorialArguments&) {
    TutorialController::Instance()->ReleaseForLesson("time");
}

void PauseBattle(const TutorialArguments&) {
    const Ref<BoardView> view = FindBoard();
    if (!view) return;
    view->isPaused = true;
    TutorialController::Instance()->HoldForLesson("battle", Hold([view] {
                                                      if (view) view->isPaused = false;
                                                  }));
}

void UnpauseBattle(const TutorialArguments&) {
    TutorialController::Instance()->ReleaseForLesson("battle");
}

const TutorialActions boardActions{
    {"ForcePlayMove", ForcePlayMove},
    {"ForcePlayMatch", ForcePlayMatch},
    {"ForcePlayLastSpawnedGem", ForcePlayLastSpawnedGem},
    {"ForcePlayObstacleGem", ForcePlayObstacleGem},
    {"HighlightGridCells", HighlightGridCells},
    {"HighlightLastSpawnedGem", HighlightLastSpawnedGem},
    {"HighlightObstacleGems", HighlightObstacleGems},
    {"UnhighlightGridCells", UnhighlightGridCells},
    {"PauseTime", PauseTime},
    {"UnpauseTime", UnpauseTime},
    {"PauseBattle", PauseBattle},
    {"UnpauseBattle", UnpauseBattle},
};

/// The player may move now.
bool IsInPuzzleGamePlay(const TutorialArguments&) {
    const Ref<BoardView> view = FindBoard();
    return view && view->GetGame().CanAcceptUserInput();
}

/// So many turns have passed since the running step has asked for the first time.
bool TurnsCompleted(const TutorialArguments& arguments) {
    static std::string askingStep;
    static int firstTurn = 0;
    const Ref<BoardView> view = FindBoard();
    if (!view) return false;
    const int turn = view->GetGame().GetTurnCount();
    const std::string step = TutorialController::Instance()->GetCurrentStateId();
    if (std::exchange(askingStep, step) != step || turn < firstTurn) {
        // A lesson that is interrupted comes again, and then counts anew.
        TutorialController::Instance()->HoldForLesson("turns", Hold([] { firstTurn = INT_MAX; }));
        firstTurn = turn;
    }
    return turn - firstTurn >= arguments.GetInt(0);
}

/// Lets another of these lessons come first, in a battle only between two moves and once in a turn.
bool CheckTrigger(const TutorialArguments& arguments) {
    static Ref<BoardView> lastBoard;
    static int lastTurn = 0;
    const Ref<BoardView> view = FindBoard();
    const int turn = view ? view->GetGame().GetTurnCount() : 0;
    if (view && (!view->IsSettled() || (view == lastBoard && turn == lastTurn))) return true;
    std::vector<std::string> blockIds;
    for (int i = 0; i < arguments.GetCount(); ++i) blockIds.push_back(arguments.GetString(i));
    if (!TutorialController::Instance()->GetRunner().StartInBetween(blockIds)) return true;
    lastBoard = view;
    lastTurn = turn;
    return false;
}

/// A match of that size lies on the board.
bool HasMatch(const TutorialArguments& arguments) {
    const Ref<BoardView> view = FindBoard();
    return view && view->GetGame().CanAcceptUserInput() && view->IsSettled() && FindMatch(arguments);
}

const TutorialConditions boardConditions{
    {"HasMatch", HasMatch},         {"IsInPuzzleGamePlay", IsInPuzzleGamePlay}, {"TurnsCompleted", TurnsCompleted},
    {"CheckTrigger", CheckTrigger}, {"CheckTriggerPerTurn", CheckTrigger},
};

bool HasObstacle(const TutorialArguments&) {
    return !FindObstacles().IsEmpty();
}

bool MatchWrong(const TutorialArguments& arguments) {
    return FindBoard() && arguments.GetCount() > 0;
}

bool IsOnBoard(const TutorialArguments&) {
    return FindBoard() != nullptr;
}

const TutorialTriggers boardTriggers{
    {"HasMatch", HasMatch},
    {"HasObstacle", HasObstacle},
    {"MatchWrong", MatchWrong},
    {"MatchIgnoredTurnCount", IsOnBoard},
    {"PowerGemIgnoredTurnCount", IsOnBoard},
};

}  // namespace
