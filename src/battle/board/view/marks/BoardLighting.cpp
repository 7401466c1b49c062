#include "battle/board/view/marks/BoardLighting.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/CellVeil.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"

COMPONENT(BoardLighting);

namespace {

constexpr float fadedDarkness = 0.75f;
constexpr float opponentDarkness = 0.25f;

CellSet WithWholePieces(CellSet cells, const PZGameBoard& board) {
    for (const CellIndex cell : cells& board.GetInsideCells()) {
        if (const PZGameBlock* block = board.GetBlock(cell)) cells |= block->GetCells();
    }
    return cells & board.GetInsideCells();
}

}  // namespace

void BoardLighting::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, veil, backgroundBlocker);
    ACTIONS(f, OnBackgroundClick);
}

void BoardLighting::OnCreate() {
    view = GetComponent<BoardView>();
    view->gameChanged.Connect(this, &BoardLighting::OnGameChanged);
    view->shown.Connect(this, &BoardLighting::OnShown);
}

void BoardLighting::OnGameChanged() {
    isOpponentsTurn = false;
    picked = {};
    HighlightTutorialGridCells(false);
    EnableBackgroundClickDetector(false);
    veil->Clear();
}

void BoardLighting::OnShown(const BoardChange& change) {
    if (change.kind == BoardChange::Kind::Matched && isTutorialHighlight) HighlightTutorialGridCells(false);
}

void BoardLighting::OnLateFrame() {
    const bool isOpponents = view->HasGame() && view->GetGame().GetBoard().currentPlayerIndex != 0;
    if (std::exchange(isOpponentsTurn, isOpponents) != isOpponents) ShowCells();
}

void BoardLighting::SetHighlighted(CellSet cells, bool isHighlighted) {
    cells = WithWholePieces(cells, view->GetGame().GetBoard());
    highlighted = isHighlighted ? highlighted | cells : highlighted - cells;
    ShowCells();
}

void BoardLighting::SetPicked(CellSet cells) {
    if (std::exchange(picked, cells) != cells) ShowCells();
}

void BoardLighting::SetFaded(CellSet cells, bool isFaded) {
    faded = isFaded ? faded | cells : faded - cells;
    ShowCells();
}

void BoardLighting::HighlightTutorialGridCells(bool highlight, CellSet cells) {
    highlighted = highlight ? WithWholePieces(cells, view->GetGame().GetBoard()) : CellSet();
    faded = highlight ? view->GetGeometry().GetInsideCells() : CellSet();
    const bool hasChanged = std::exchange(isTutorialHighlight, highlight) != highlight;
    ShowCells();
    ShowBackground();
    if (hasChanged) tutorialHighlightChanged.Raise(highlight);
}

void BoardLighting::EnableBackgroundClickDetector(bool enable, Callback<> clicked, float alpha) {
    detectorAlpha = enable ? std::optional(alpha) : std::nullopt;
    backgroundClicked = std::move(clicked);
    ShowBackground();
}

void BoardLighting::ShowCells() {
    CellVeil::Darkness darkness{};
    for (const CellIndex cell : view->GetGeometry().GetInsideCells() - highlighted - picked) {
        if (isOpponentsTurn) darkness[cell] = opponentDarkness;
        if (faded.Contains(cell)) darkness[cell] = fadedDarkness;
    }
    veil->Show(view->GetGeometry(), darkness, highlighted | picked);
}

void BoardLighting::ShowBackground() {
    backgroundBlocker->GetObject().SetActive(isTutorialHighlight || detectorAlpha);
    backgroundBlocker->SetAlpha(detectorAlpha.value_or(usualBackgroundAlpha));
}
