/*
 * Drives one game and its picture in a fixed order each frame. The game advances first and hands
 * its changes to `Play`, then the changes now due are raised, and last the tiles, the pieces and
 * the shake are drawn for the same game time. Tiles go before pieces because they set the scale at
 * which the pieces on them rest. Piece views return to a pool when they are gone, while tile views
 * are destroyed.
 */
#include "battle/board/view/BoardView.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/view/BoardFrame.h"
#include "battle/board/view/pieces/BlockView.h"
#include "battle/board/view/pieces/CellView.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(BoardView);

namespace {

#ifdef NDEBUG
constexpr bool checksPicture = false;
#else
constexpr bool checksPicture = true;
#endif

constexpr float shakeSeconds = 0.22f;
/// In radians a second; the two axes never fall into step.
constexpr Vec2 shakeSpeed{95, 71};

}  // namespace

void BoardView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, shaken, frame, underLayer, pieceLayer, overLayer, blockTemplate, cellTemplate, largestCell);
}

void BoardView::Show(std::shared_ptr<PZGame> newGame) {
    Clear();
    game = std::move(newGame);
    // The geometry must stand before the game starts, since the first changes already place pieces
    // by it.
    geometry = BoardGeometry(game->GetBoard().GetInsideCells(), GetRect().GetSize(), largestCell);
    frame->SetGeometry(geometry);
    // Connected before `StartGame`, or the changes made by the start would never reach the views.
    game->changed.Connect(this, &BoardView::Play);
    game->StartGame();
    // Raised last, so that listeners find the new game started and its first pieces in place.
    gameChanged.Raise();
}

void BoardView::Clear() {
    // Others may share the old game and keep it alive; its changes must no longer reach this view.
    if (game) game->changed.Disconnect(this);
    for (const Ref<BlockView> view : pieces) {
        view->GetObject().SetActive(false);
        sparePieces.push_back(view);
    }
    for (const Ref<CellView> view : tiles) Destroy(view->GetObject());
    pieces.clear();
    tiles.clear();
    // What the old game had yet to show is dropped without being raised.
    waitingChanges.clear();
    lastTap.reset();
    shakeStrength = 0;
    checkedRevision = 0;
}

void BoardView::OnFrame() {
    if (!game || isPaused) return;
    // The only place here that moves the game's clock, so a pause also halts every gesture, since
    // all are timed by it.
    game->Advance(World::GetClock().GetFrameTime());
    RaiseDueChanges();
    AnimateTiles();
    AnimatePieces();
    AnimateShake();
    if (checksPicture) CheckPicture();
}

Vec2 BoardView::GetWorldPoint(Vec2 place, const BoardTemplate* boardTemplate) const {
    return GetTransform().TransformPoint(Vec3(geometry.GetPoint(place, boardTemplate), 0));
}

// A bursting piece stays in `pieces` until it is gone, but can no longer be found here.
Ref<BlockView> BoardView::FindBlockView(BlockSerial serial) const {
    const auto found = std::ranges::find_if(
        pieces, [&](Ref<BlockView> view) { return view->GetSerial() == serial && !view->IsLeaving(); });
    return found == pieces.end() ? nullptr : *found;
}

// Goes by the cell in the rules: a falling piece is found at its target while it is still drawn
// above it.
Ref<BlockView> BoardView::FindBlockViewAt(CellIndex cell) const {
    const PZGameBlock* block = game->GetBoard().GetBlock(cell);
    return block ? FindBlockView(block->GetSerial()) : nullptr;
}

SpritePtr BoardView::FindItemPicture(const BoardLook& look) const {
    const int index = look.spawnItemIndex;
    // Covers both a look without an item and a list with fewer pictures than the level has items.
    return index >= 0 && index < std::ssize(itemPictures) ? itemPictures[index] : nullptr;
}

Ref<CellView> BoardView::FindCellView(CellIndex cell, bool isGroup) const {
    const auto found = std::ranges::find_if(tiles, [&](Ref<CellView> view) {
        return view->GetCell() == cell && view->GetLook().boardTemplate->IsLarge() == isGroup && !view->IsLeaving();
    });
    return found == tiles.end() ? nullptr : *found;
}

bool BoardView::IsSettled() const {
    // Leaving pieces count as unrest, because the rules may be done while the last burst still
    // plays.
    return game->IsSettled() && IsUpToDate() &&
           std::ranges::none_of(pieces, [](Ref<BlockView> view) { return view->IsLeaving(); });
}

void BoardView::Shake(float strength) {
    // A new shake replaces one under way and starts from the full strength.
    shakeStrength = strength;
    shakeTime = game->GetTime();
}

void BoardView::RaiseDueChanges() {
    // The time is taken once, so the loop and the erasure agree on what is due. The list is not
    // sorted by time, hence the full pass.
    const auto isDue = [now = game->GetTime()](const BoardChange& change) { return change.time <= now; };
    for (const BoardChange& change : waitingChanges) {
        // Changes made in silence are not raised, yet they are erased below with the others.
        if (isDue(change) && !game->ForceSilent) shown.Raise(change);
    }
    std::erase_if(waitingChanges, isDue);
}

void BoardView::AnimateTiles() {
    const double now = game->GetTime();
    pieceScales.fill(1);
    for (const Ref<CellView> view : tiles) {
        view->Animate(geometry, now);
        // Scales multiply from 1: two tiles of 0.9 and 0.8 on a cell leave its piece at 0.72. A
        // leaving tile no longer counts.
        if (!view->IsLeaving()) pieceScales[view->GetCell()] *= view->GetPieceScale();
        if (view->IsGone(now)) Destroy(view->GetObject());
    }
    // Relies on a `Ref` testing as empty once its object has been destroyed.
    std::erase_if(tiles, std::logical_not());
}

void BoardView::AnimatePieces() {
    const double now = game->GetTime();
    // Gone pieces are taken out before the limits are worked out, so they hold up nothing above
    // them.
    std::erase_if(pieces, [&](Ref<BlockView> view) {
        if (!view->IsGone(now)) return false;
        view->GetObject().SetActive(false);
        sparePieces.push_back(view);
        return true;
    });

    // From the bottom up: a fast piece must not run into a slow one below it.
    std::ranges::sort(pieces, std::greater(), [](Ref<BlockView> view) { return view->GetMotion().GetCell(); });
    std::array<float, maxGridSize> lowestRows;
    lowestRows.fill(maxGridSize);
    bool hasLanded = false;
    for (const Ref<BlockView> view : pieces) {
        const BlockMotion& motion = view->GetMotion();
        const int column = GetColumn(motion.GetCell());
        // Only a piece that falls within its own column is limited, or limits others; one that
        // slides in from the side passes freely.
        const bool fallsStraight = motion.IsFalling() && motion.GetPlace(now).x == static_cast<float>(column);
        const float lowestRow = fallsStraight ? lowestRows[column] : maxGridSize;
        view->SetRestingScale(pieceScales[motion.GetCell()]);
        hasLanded |= view->Animate(geometry, now, lowestRow);
        // Rows count downwards, so a piece drawn at row 6.5 keeps the next one above it at 5.5 or
        // higher.
        if (fallsStraight) lowestRows[column] = view->GetPlace().y - 1;
    }
    // Raised after the loop, so a listener cannot disturb the walk through `pieces`.
    if (hasLanded) piecesLanded.Raise();
}

void BoardView::AnimateShake() {
    const float share = Gesture::GetShare(game->GetTime(), shakeTime, shakeSeconds);
    // The swing fades evenly: at strength 8 it reaches at most 4 halfway through. At the end the
    // factor is 0, which puts the board back exactly in place.
    shaken->SetAnchoredPosition(glm::round(glm::cos(shakeSpeed * share * shakeSeconds) * shakeStrength * (1 - share)));
}

void BoardView::CheckPicture() {
    // In motion the picture differs from the board by design, so only a board at rest is compared,
    // once for each revision.
    if (checkedRevision == game->GetBoard().GetRevision() || !IsSettled()) return;
    checkedRevision = game->GetBoard().GetRevision();
    const std::string difference = FindDifference();
    if (!difference.empty()) Log::Error("The picture differs from the board: {}", difference);
}

std::string BoardView::FindDifference() const {
    const PZGameBoard& board = game->GetBoard();
    for (const CellIndex cell : board.GetHomeCells()) {
        const Ref<BlockView> view = FindBlockViewAt(cell);
        // The place must match exactly, so a piece has to come to rest on its cell without any
        // rounding left over.
        const bool isShown = view && view->GetPlace() == BoardGeometry::GetPlace(cell) &&
                             view->GetLook() == board.GetBlock(cell)->GetLook();
        if (!isShown) return "the piece in " + PZGameGridCell::GetGridCellString(cell);
    }
    for (const CellIndex cell : board.GetCells()) {
        const Ref<CellView> view = FindCellView(cell, false);
        const Tile* tile = board.GetTile(cell);
        // Where the board has no tile, a view that is still found counts as a difference too.
        const bool isShown = tile ? view && view->GetLook() == tile->GetLook() : !view;
        if (!isShown) return "the tile in " + PZGameGridCell::GetGridCellString(cell);
    }
    // Each home cell has its view by now, so a differing count means a view without a piece on the
    // board.
    return std::ssize(pieces) == board.GetHomeCells().GetCount() ? "" : "a piece that has left";
}
