/*
 * Translates each change that the game reports into motions and gestures on the views, and queues
 * a copy for `shown` with the time at which it will be seen. A change finds its piece by serial;
 * one without a piece view is tried on the tiles. `lastTap` ties a match to the removals that
 * carry the same time, which is how a tapped group spreads from the finger or gathers into a power
 * gem.
 */
#include "battle/board/view/BoardView.h"
#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/tables/GemModifierData.h"
#include "battle/board/view/pieces/BlockView.h"
#include "battle/board/view/pieces/CellView.h"
#include "core/json/FieldReaders.h"

namespace {

using Kind = BoardChange::Kind;

constexpr float spreadSecondsPerCell = 0.03f;
/// Any later, and the pieces from above would fall into those that have yet to burst.
constexpr float longestSpread = 0.12f;
/// Gems that make a power gem fly to its cell, and it is born as they arrive.
constexpr float gatherSeconds = 0.16f;
// Shorter than `gatherSeconds`: the new gem starts to appear 0.05 seconds before the gathering
// gems arrive.
constexpr float birthDelay = 0.11f;

bool IsColorEffect(PowerEffectType effect) {
    // Relies on the order of the enum: whatever is listed from `ClearColor` on spins while it
    // charges.
    return effect >= PowerEffectType::ClearColor;
}

}  // namespace

void BoardView::Play(const BoardChange& change) {
    if (change.kind == Kind::Matched) {
        const bool spreads = game->GetGameMode() == GameMode::Tap1ToMatch2 && !IsPowerGem(change.look.gemType);
        // Any other match clears the tap, so its removals neither spread nor gather.
        lastTap = spreads ? std::optional(change) : std::nullopt;
    }

    // Must come before the views change: it asks where the piece is now, and `FindBlockView`
    // passes over a view that is leaving.
    Tell(change);

    // A new piece has no view yet, so it may not reach the search below, which would hand it to
    // the tiles.
    if (change.kind == Kind::Entered || change.kind == Kind::Appeared) return AddPiece(change);
    if (const Ref<BlockView> view = FindBlockView(change.piece)) return PlayOnPiece(change, *view);
    PlayOnTile(change);
}

// Works on its own copy, so the views still get the times and cells of the rules.
void BoardView::Tell(BoardChange change) {
    const bool hasGathered = IsOfLastTap(change) && lastTap->to != noCell && IsColoredGem(change.look.gemType);
    if (change.kind == Kind::Collected && hasGathered) {
        // The gem is seen to be collected where its group has gathered, and only once it has
        // arrived there.
        change.from = lastTap->to;
        change.time += gatherSeconds;
    } else if (change.kind == Kind::Collected || change.kind == Kind::Destroyed) {
        // Outside a tapped group `GetPopTime` takes the squash off and this adds it back, so the
        // time stays that of the rules. Within one, the spread and the squash both come on top.
        change.time = GetPopTime(change) + Gesture::squashSeconds;
        // A power gem that was merged into another ends there.
        if (const Ref<BlockView> view = FindBlockView(change.piece)) change.from = view->GetMotion().GetCell();
    }
    waitingChanges.push_back(change);
}

double BoardView::GetPopTime(const BoardChange& change) const {
    // A blast leaves no time for a squash.
    if (!IsOfLastTap(change)) return change.time - Gesture::squashSeconds;
    // A gem 3 cells from the finger bursts 0.09 seconds late; one 5 cells away would take 0.15 and
    // is held to 0.12.
    const float cells = std::sqrt(static_cast<float>(GetDistanceSquared(change.from, lastTap->from)));
    return change.time + std::min(cells * spreadSecondsPerCell, longestSpread);
}

void BoardView::AddPiece(const BoardChange& change) {
    // The pool grows only when it is empty, so it never holds more views than were once needed
    // together.
    if (sparePieces.empty()) sparePieces.push_back(blockTemplate.Instantiate(pieceLayer));
    BlockView& view = *pieces.emplace_back(sparePieces.back());
    sparePieces.pop_back();
    view.GetObject().SetActive(true);
    view.Begin(change, FindItemPicture(change.look));
    if (change.kind == Kind::Entered) {
        view.GetMotion().Fall(Vec2(GetColumn(change.to), change.startRow), change.to, change.time, change.endTime);
        return;
    }
    view.GetObject().SetAsLastSibling();
    // Without a starting cell the piece appears in place.
    if (change.from != noCell) view.GetMotion().Glide(change, geometry.GetMiddlePlace());
    view.Play(Gesture::Kind::Appear, change.time + (IsPowerGem(change.look.gemType) ? birthDelay : 0));
}

void BoardView::PlayOnPiece(const BoardChange& change, BlockView& view) {
    switch (change.kind) {
    case Kind::Fell:
        view.GetMotion().Fall(BoardGeometry::GetPlace(change.from), change.to, change.time, change.endTime);
        break;
    case Kind::Moved: view.GetMotion().Glide(change, geometry.GetMiddlePlace()); break;
    case Kind::Changed: {
        const bool isTrapHidden =
            !GemModifierDataManager::IsGemModifierVisible(change.look.modifier, change.look.modifierOwner);
        // A bump would give the opponent's trap away.
        const bool isSeen = !isTrapHidden || view.GetLook().gemType != change.look.gemType;
        // Comes after `isSeen`, which compares the old look with the new one.
        view.SetLook(change.look);
        // A gesture under way is not cut short by a mere bump.
        if (isSeen && !view.IsGesturing(change.time)) view.Play(Gesture::Kind::Bump, change.time);
        break;
    }
    case Kind::Damaged:
        view.SetLook(change.look);
        view.Play(change.cause == DestroyType::None ? Gesture::Kind::Bump : Gesture::Kind::Dent, change.time);
        break;
    case Kind::Shaken: view.Play(Gesture::Kind::Wiggle, change.time); break;
    case Kind::PowerCharging:
        view.GetObject().SetAsLastSibling();
        // Lasts exactly as long as the rules let the piece charge.
        view.Play({IsColorEffect(change.effect) ? Gesture::Kind::Spin : Gesture::Kind::Charge, change.time,
                   static_cast<float>(change.endTime - change.time)});
        break;
    case Kind::Destroyed:
    case Kind::Removed: RemovePiece(change, view); break;
    default: break;
    }
}

void BoardView::RemovePiece(const BoardChange& change, BlockView& view) {
    if (change.kind == Kind::Removed) return view.Play(Gesture::Kind::Vanish, change.time);
    view.GetObject().SetAsLastSibling();
    // Without a target cell the piece bursts where it is; with one it flies there to merge.
    if (change.to == noCell) return view.Play(Gesture::Kind::Pop, GetPopTime(change));

    // Kept for the `Collected` changes that follow, which `Tell` moves to this cell.
    if (lastTap) lastTap->to = change.to;
    BoardChange gathering = change;
    gathering.endTime = change.time + gatherSeconds;
    view.GetMotion().Glide(gathering, geometry.GetMiddlePlace());
    // Fills the second half of the flight: it starts after 0.08 seconds and ends with the arrival
    // at 0.16.
    view.Play({Gesture::Kind::Vanish, change.time + gatherSeconds / 2, gatherSeconds / 2});
}

void BoardView::PlayOnTile(const BoardChange& change) {
    if (change.kind == Kind::TileLaid) return LayTile(change);
    if (!change.look.boardTemplate) return;
    // A large tile and a small one may share a cell, so the size is part of the search.
    const Ref<CellView> view = FindCellView(change.from, change.look.boardTemplate->IsLarge());
    // The view found may show another kind of tile than the one that the change is about.
    if (!view || view->GetLook().boardTemplate != change.look.boardTemplate) return;
    switch (change.kind) {
    case Kind::TileDamaged:
        view->SetLook(change.look);
        view->Play(Gesture::Kind::Dent, change.time);
        break;
    // Starts early by the length of the squash, so that the burst itself falls on the time of the
    // change.
    case Kind::TileDestroyed: view->Play(Gesture::Kind::Pop, change.time - Gesture::squashSeconds); break;
    case Kind::Effect:
        if (!change.look.boardTemplate->IsLarge()) break;
        view->Play({Gesture::Kind::QuarterTurn, change.time, static_cast<float>(change.endTime - change.time)});
        break;
    default: break;
    }
}

void BoardView::LayTile(const BoardChange& change) {
    const BoardTemplate& boardTemplate = *change.look.boardTemplate;
    // Searched before the new tile is added, which could otherwise be found in place of the old
    // one. The old one stays until the laying ends.
    if (const Ref<CellView> old = FindCellView(change.to, boardTemplate.IsLarge())) {
        old->Play(Gesture::Kind::Vanish, change.endTime);
    }
    const bool isOver = QZUtils::LoadString(boardTemplate.keys, "layer", "under") == "over";
    tiles.push_back(cellTemplate.Instantiate(isOver ? overLayer : underLayer));
    tiles.back()->Begin(change);
}
