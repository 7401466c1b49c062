/*
 * Turns the game's list of possible moves and its current goal into marks on the piece views.
 * While the puzzle is in play, each frame compares the board's revision with the one last shown,
 * and renews the marks only when they differ. A separate idle count leads to a hop, and starts
 * again whenever no move may be made. Views are looked up by cell each time, so nothing here holds
 * on to a piece.
 */
#include "battle/board/view/BoardHints.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/PowerGems.h"
#include "battle/board/view/BoardInput.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/pieces/BlockView.h"
#include "core/util/QelRandom.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(BoardHints);

namespace {

// Null means that a group of this size makes no power gem; the caller passes it on to clear an
// earlier sign.
const BoardTemplate* FindBornGem(const PZGameBoard& board, GemType color, int matchCount) {
    const GemType born = PowerGems::GetBornGemType(color, matchCount);
    if (born == GemType::None) return nullptr;
    return board.GetContent().FindGemTemplate(born == GemType::Power_ClearLine ? GemType::Power_ClearHorizontal : born);
}

}  // namespace

void BoardHints::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, hintInterval);
}

void BoardHints::OnCreate() {
    view = GetComponent<BoardView>();
    view->gameChanged.Connect(this, &BoardHints::OnGameChanged);
}

void BoardHints::OnGameChanged() {
    // The new game may stand at the same revision as the old one; without this its marks would
    // count as already shown.
    shownRevision = 0;
    ResetHintDelay();
}

void BoardHints::OnLateFrame() {
    if (!view->HasGame() || view->isPaused) return;
    PZGame& game = view->GetGame();
    // Leaves before the revision is noted, so a change made outside play is still picked up when
    // play returns.
    if (game.GetPuzzleState() != PZGame::PuzzleState::Play) return ResetHintDelay();
    const unsigned revision = game.GetBoard().GetRevision();
    if (std::exchange(shownRevision, revision) != revision) {
        UpdateMatchedGemIcons();
        ShowDuePieces();
    }

    const bool mayMove = game.CanAcceptUserInput() && !game.GetScript().IsForcingMove();
    if (!mayMove || GetComponent<BoardInput>()->IsSelecting()) return ResetHintDelay();
    idleSeconds += World::GetClock().GetFrameTime();
    if (idleSeconds >= hintInterval) ShowHintNow();
}

void BoardHints::ShowHintNow() {
    // Comes before the check for moves, so that a board without any is asked again after a full
    // interval and not every frame.
    ResetHintDelay();
    const std::vector<PossibleMove>& moves = view->GetGame().GetPossibleMoves();
    if (moves.empty()) return;
    for (const CellIndex cell : moves[QelRandom::GetRandomIndex(static_cast<int>(moves.size()))].cells) {
        const Ref<BlockView> piece = view->FindBlockViewAt(cell);
        if (piece) piece->Play(Gesture::Kind::Hop, view->GetGame().GetTime());
    }
}

void BoardHints::UpdateMatchedGemIcons() {
    const PZGame& game = view->GetGame();
    if (game.GetGameMode() != GameMode::Tap1ToMatch2) return;
    // A cell in no move keeps 0. One that lies in moves of 2 and 5 cells gets 5, the larger.
    std::array<int, cellIndexCount> groupSizes{};
    for (const PossibleMove& move : game.GetPossibleMoves()) {
        for (const CellIndex cell : move.cells) groupSizes[cell] = std::max(groupSizes[cell], move.cells.GetCount());
    }
    const PZGameBoard& board = game.GetBoard();
    for (const CellIndex cell : board.GetColoredGems() | board.GetPowerGems()) {
        const Ref<BlockView> piece = view->FindBlockViewAt(cell);
        if (!piece) continue;
        const GemType gemType = piece->GetLook().gemType;
        // A sign comes when the piece has joined its group.
        piece->SetPreview(FindBornGem(board, gemType, groupSizes[cell]),
                          std::max(game.GetTime(), piece->GetMotion().GetEndTime()));
        piece->SetShining(IsPowerGem(gemType) && groupSizes[cell] > 1);
    }
}

void BoardHints::ShowDuePieces() {
    const DWGameBoard& board = view->GetGame().GetBoard();
    const int goal = board.GetCurrentActiveAssemblePiecesGoal();
    const BlockTemplate* due =
        goal < 0 ? nullptr
                 : board.GetGoals()[goal].assembledPieces[board.GetCurrentAssembledPieceIndex(goal)].blockTemplate;
    for (const CellIndex cell : board.GetNonGems()) {
        const Ref<BlockView> piece = view->FindBlockViewAt(cell);
        // With no goal active `due` is null, and the loop then only switches old shines off. A
        // view found by cell implies a block in it, so `GetBlock` is not null here.
        if (piece) piece->SetShining(due && board.GetBlock(cell)->MatchesType(due->gemType, due->obstacleType));
    }
}
