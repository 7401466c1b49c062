#include "battle/board/view/marks/TargetSelection.h"

#include "battle/board/view/BoardInput.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/BoardLighting.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(TargetSelection);

void TargetSelection::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, pickLayer, tickTemplate);
}

void TargetSelection::Begin(Request wanted) {
    End();
    request = std::move(wanted);
    GetComponent<BoardLighting>()->SetFaded(request.ruledOut, true);
    GetComponent<BoardLighting>()->EnableBackgroundClickDetector(true, request.touchedBesideBoard);
    AskForCell();
}

void TargetSelection::End() {
    GetComponent<BoardLighting>()->SetFaded(std::exchange(request, {}).ruledOut, false);
    ShowPicks({});
    GetComponent<BoardLighting>()->EnableBackgroundClickDetector(false);
    GetComponent<BoardInput>()->CancelSelectGridCell(false);
}

void TargetSelection::AskForCell() {
    const auto getReach = [this](CellIndex cell) { return request.touched ? request.getReach(cell) : CellSet(); };
    GetComponent<BoardInput>()->SelectGridCell({.chosen = {this, &TargetSelection::OnChosen}, .getReach = getReach});
}

void TargetSelection::OnChosen(CellIndex cell) {
    // The listener may end the selection, and with it the request.
    const Callback<CellIndex> touched = request.touched;
    if (request.takesSeveral && cell != noCell) AskForCell();
    touched(cell);
}

void TargetSelection::ShowPicks(CellSet cells) {
    Outline(cells);
    const BoardView& view = *GetComponent<BoardView>();
    for (CellIndex cell = 0; cell < cellIndexCount; ++cell) {
        if (!cells.Contains(cell)) {
            Destroy(ticks[cell]);
        } else if (!ticks[cell]) {
            ticks[cell] = tickTemplate.Instantiate(pickLayer);
            ticks[cell]->GetTransform().SetPosition(Vec3(view.GetWorldPoint(BoardGeometry::GetPlace(cell)), 0));
        }
    }
}

void TargetSelection::Outline(CellSet cells) {
    GetComponent<BoardLighting>()->SetPicked(cells);
}
