#pragma once

#include <functional>
#include <optional>

#include "battle/board/rules/core/BoardChange.h"
#include "engine/base/Callback.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"

class BoardView;

/// Turns one finger on the board into taps, swaps, or the choice of a cell. A move that comes a moment too early waits
/// for the board, as long as its piece stays where it was.
class BoardInput : public Component, public IPressHandler, public IClickHandler, public IDragHandler {
public:
    /// Before the view, so that a move that had to wait is seen in the frame in which it is played.
    static constexpr int executionOrder = -1;

    /// How a booster or an ability asks for a cell.
    struct Selection {
        Callback<CellIndex> chosen;
        /// What the choice of a cell would reach, which is highlighted under the finger. A cell without reach cannot
        /// be chosen. Without this, any cell that an ability may hit reaches itself. It is asked only while the owner
        /// of `chosen` lives.
        std::function<CellSet(CellIndex)> getReach;
        /// Called every frame until the choice is made or cancelled.
        Callback<> onFrame;
    };

    void OnCreate() override;
    void OnFrame() override;

    /// Until a cell is chosen, a tap chooses one in place of making a move.
    void SelectGridCell(Selection wanted);
    bool IsSelecting() const { return static_cast<bool>(selection.chosen); }
    /// With `callCallback`, whoever asked hears `noCell`.
    void CancelSelectGridCell(bool callCallback);

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    struct QueuedMove {
        CellIndex from;
        CellIndex to;
        BlockSerial piece;
        double lastChance;
    };

    CellIndex FindCell(Vec2 screenPoint) const;
    bool IsSwapping() const;
    /// A finger that chooses a cell may slide until it is over the right one.
    void Aim(CellIndex cell);
    void Tap(CellIndex cell);
    /// Two taps on neighbours swap them, as a drag does.
    void TapToSwap(CellIndex cell);
    void Queue(CellIndex from, CellIndex to);
    void PlayQueuedMove();
    void Hold(CellIndex cell);
    void LetGo();
    void Reset();
    CellSet GetReach(CellIndex cell) const;
    void Highlight(CellSet cells);

    Ref<BoardView> view;
    /// The finger that came down last; others are ignored.
    int pointerId = 0;
    CellIndex pressedCell = noCell;
    CellIndex tappedToSwap = noCell;
    std::vector<BlockSerial> heldPieces;
    std::optional<QueuedMove> queuedMove;
    Selection selection;
    CellSet highlighted;
};
