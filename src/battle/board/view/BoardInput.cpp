/*
 * Maps pointer events to cells, and those to a move or to the answer of an open selection. A press
 * marks pieces as held or highlights a reach; the click or a long enough drag then uses up
 * `pressedCell`, so one press acts at most once. Moves go through a single slot, tried at once and
 * again in later frames until the game takes or refuses them, their piece is gone from the cell,
 * or their time is over.
 */
#include "battle/board/view/BoardInput.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/view/BoardHints.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/BoardLighting.h"
#include "battle/board/view/pieces/BlockView.h"
#include "engine/input/HitTest.h"
#include "engine/templates/Fields.h"

COMPONENT(BoardInput);

namespace {

// Counted on the game's clock, which stands still during a pause, so a waiting move does not run
// out meanwhile.
constexpr double queueSeconds = 0.6;
/// A piece that lands later than this is not yet where the player would mean it.
constexpr double landingGrace = 0.1;
/// In cells.
constexpr float swapDragDistance = 0.4f;

}  // namespace

void BoardInput::OnCreate() {
    view = GetComponent<BoardView>();
    view->gameChanged.Connect(this, &BoardInput::Reset);
}

// The held serials belong to the former game, so they are dropped without a search for their
// views. A selection that is still open is told `noCell`.
void BoardInput::Reset() {
    pressedCell = tappedToSwap = noCell;
    heldPieces.clear();
    queuedMove.reset();
    CancelSelectGridCell(true);
}

void BoardInput::SelectGridCell(Selection wanted) {
    // Otherwise a move made before could still be played while the player is choosing a cell.
    queuedMove.reset();
    selection = std::move(wanted);
}

void BoardInput::CancelSelectGridCell(bool callCallback) {
    Highlight({});
    // The selection is emptied before the callback runs, so the callback may open a new one
    // without losing it.
    const Callback<CellIndex> chosen = std::exchange(selection, {}).chosen;
    if (callCallback) chosen(noCell);
}

CellSet BoardInput::GetReach(CellIndex cell) const {
    PZGame& game = view->GetGame();
    const PZGameBlock* block = game.GetBoard().GetBlock(cell);
    if (cell == noCell || !game.GetScript().AllowsTouching(block ? block->GetSerial() : 0)) return {};
    if (selection.getReach) return selection.getReach(cell);
    return game.ShouldIgnoreGridCellInput(cell, DestroyType::Ability) ? CellSet() : CellSet::Of(cell);
}

void BoardInput::Highlight(CellSet cells) {
    const Ref<BoardLighting> lighting = GetComponent<BoardLighting>();
    if (!lighting || cells == highlighted) return;
    // The old cells go dark before the new ones light up, so a cell in both sets ends lit.
    lighting->SetHighlighted(highlighted, false);
    lighting->SetHighlighted(cells, true);
    highlighted = cells;
}

void BoardInput::OnFrame() {
    if (view->isPaused) return;
    if (queuedMove) PlayQueuedMove();
    if (IsSelecting()) selection.onFrame();
}

CellIndex BoardInput::FindCell(Vec2 screenPoint) const {
    return view->GetGeometry().FindCell(ScreenToLocalPoint(GetObject(), screenPoint));
}

bool BoardInput::IsSwapping() const {
    return view->GetGame().GetGameMode() == GameMode::Swap2ToMatch3 && !IsSelecting();
}

void BoardInput::OnPointerDown(PointerEvent& event) {
    // A second finger takes over from the first, whose pieces must not stay held.
    LetGo();
    pointerId = event.pointerId;
    pressedCell = view->isPaused ? noCell : FindCell(event.position);
    if (pressedCell == noCell) return;
    GetComponent<BoardHints>()->ResetHintDelay();
    IsSelecting() ? Highlight(GetReach(pressedCell)) : Hold(pressedCell);
}

void BoardInput::OnPointerUp(PointerEvent& event) {
    // `pressedCell` stays set, for the click or the end of the drag to use up.
    if (event.pointerId == pointerId) LetGo();
}

void BoardInput::OnPointerClick(PointerEvent& event) {
    if (event.pointerId != pointerId || pressedCell == noCell) return;
    Tap(std::exchange(pressedCell, noCell));
}

// After a swap `pressedCell` is already `noCell`, so the click does nothing. During a selection
// `Aim` has moved it along, so letting go chooses the cell under the finger.
void BoardInput::OnEndDrag(PointerEvent& event) {
    // A hasty finger slips a little and still means a tap.
    if (!event.cancelled && FindCell(event.position) == pressedCell) OnPointerClick(event);
}

void BoardInput::OnDrag(PointerEvent& event) {
    if (event.pointerId != pointerId || pressedCell == noCell) return;
    if (IsSelecting()) return Aim(FindCell(event.position));
    if (!IsSwapping()) return;
    const Vec2 way =
        ScreenToLocalPoint(GetObject(), event.position) - ScreenToLocalPoint(GetObject(), event.pressPosition);
    // Measured in the board's own units, so the distance grows with the cells: for a cell of 74 it
    // is 29.6.
    if (glm::length(way) < swapDragDistance * view->GetGeometry().GetCellSize()) return;
    // The longer axis wins. Rows count downwards while y points up, hence the minus: a way of (5,
    // 40) gives the step (0, -1), one row up.
    const Int2 step = std::abs(way.x) > std::abs(way.y) ? Vec2(glm::sign(way.x), 0) : Vec2(0, -glm::sign(way.y));
    const CellIndex from = std::exchange(pressedCell, noCell);
    tappedToSwap = noCell;
    LetGo();
    Queue(from, OffsetCell(from, step.x, step.y));
}

// Off the board the reach is empty and nothing is lit, but `pressedCell` keeps the last real cell,
// so the finger can come back and go on.
void BoardInput::Aim(CellIndex cell) {
    if (cell != noCell) pressedCell = cell;
    Highlight(GetReach(cell));
}

void BoardInput::Tap(CellIndex cell) {
    if (IsSwapping()) return TapToSwap(cell);
    if (!IsSelecting()) return Queue(cell, cell);
    // A cell without reach leaves the selection open for another try.
    if (!GetReach(cell).IsEmpty()) std::exchange(selection, {}).chosen(cell);
}

// The first tap is remembered. A second on a neighbour swaps, one on the same cell forgets it, and
// one farther away becomes the new first tap.
void BoardInput::TapToSwap(CellIndex cell) {
    const CellIndex first = std::exchange(tappedToSwap, noCell);
    if (first != noCell && CellSet::Of(first).GetNeighbors().Contains(cell)) return Queue(first, cell);
    if (first == cell) return;
    tappedToSwap = cell;
    Hold(cell);
}

void BoardInput::Queue(CellIndex from, CellIndex to) {
    const double now = view->GetGame().GetTime();
    const PZGameBlock* block = view->GetGame().GetBoard().GetBlock(from);
    // A piece that rests 0.05 seconds from now is accepted, one that needs 0.3 is not. A refused
    // tap leaves an earlier waiting move in place.
    if (!block || block->GetRestTime() > now + landingGrace) return;
    queuedMove = QueuedMove{from, to, block->GetSerial(), now + queueSeconds};
    PlayQueuedMove();
}

// Needs a filled `queuedMove`. The serial is compared because another piece may have come to the
// cell since the tap.
void BoardInput::PlayQueuedMove() {
    PZGame& game = view->GetGame();
    const PZGameBlock* block = game.GetBoard().GetBlock(queuedMove->from);
    const bool isStale = !block || block->GetSerial() != queuedMove->piece || game.GetTime() > queuedMove->lastChance;
    if (!isStale && !game.CanAcceptUserInput()) return;
    // Only `NotNow` keeps the move waiting; any other answer, a refusal too, settles it.
    if (isStale || game.PlayMove({{}, queuedMove->from, queuedMove->to}) != PZGame::MoveResult::NotNow) {
        queuedMove.reset();
    }
}

void BoardInput::Hold(CellIndex cell) {
    const PZGame& game = view->GetGame();
    if (!game.CanAcceptUserInput() || game.ShouldIgnoreGridCellInput(cell)) return;
    CellSet group = CellSet::Of(cell);
    // A tap takes the whole group, so all the moves that contain the cell are joined; a swap moves
    // just the one piece.
    if (!IsSwapping()) {
        for (const PossibleMove& move : game.GetPossibleMoves()) {
            if (move.cells.Contains(cell)) group |= move.cells;
        }
    }
    for (const CellIndex member : group) {
        const Ref<BlockView> piece = view->FindBlockViewAt(member);
        if (!piece) continue;
        piece->SetHeld(true);
        // Serials are kept because views are pooled: by the time of `LetGo`, the same view may
        // show another piece.
        heldPieces.push_back(piece->GetSerial());
    }
}

void BoardInput::LetGo() {
    for (const BlockSerial serial : heldPieces) {
        if (const Ref<BlockView> piece = view->FindBlockView(serial)) piece->SetHeld(false);
    }
    heldPieces.clear();
    Highlight({});
}
