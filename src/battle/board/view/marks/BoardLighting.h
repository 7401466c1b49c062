#pragma once

#include "battle/board/rules/core/BoardChange.h"
#include "engine/base/Callback.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class BoardView;
class CellVeil;
class Image;

/// Where the light falls on the `BoardView` beside it: the cells that a tutorial or the choice of a target fades and
/// highlights, the dimmer board of the opponent's turn, and the dark ground behind the board. A new game ends it all.
class BoardLighting : public Component {
public:
    static constexpr float usualBackgroundAlpha = 0.75f;

    /// For a HUD, which greys its buttons meanwhile.
    Event<bool> tutorialHighlightChanged;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnLateFrame() override;

    /// A highlighted cell has a line around it and is never dark. A large piece is highlighted as a whole.
    void SetHighlighted(CellSet cells, bool isHighlighted);
    /// These are lit like highlighted cells, and stay so whatever a finger highlights meanwhile.
    void SetPicked(CellSet cells);
    void SetFaded(CellSet cells, bool isFaded);

    /// Highlights these cells, and fades all others and what lies behind the board. The next match ends it, as it ends
    /// a forced move.
    void HighlightTutorialGridCells(bool highlight, CellSet cells = {});
    bool IsHighlightingTutorialGridCells() const { return isTutorialHighlight; }

    /// Darkens what lies behind the board; a tap there goes to `clicked`.
    void EnableBackgroundClickDetector(bool enable, Callback<> clicked = {}, float alpha = usualBackgroundAlpha);

private:
    void OnBackgroundClick() { backgroundClicked(); }
    void OnGameChanged();
    void OnShown(const BoardChange& change);
    void ShowCells();
    void ShowBackground();

    Ref<CellVeil> veil;
    Ref<Image> backgroundBlocker;

    Ref<BoardView> view;
    CellSet highlighted;
    CellSet picked;
    CellSet faded;
    bool isTutorialHighlight = false;
    bool isOpponentsTurn = false;
    /// Set while the click detector is on.
    std::optional<float> detectorAlpha;
    Callback<> backgroundClicked;
};
