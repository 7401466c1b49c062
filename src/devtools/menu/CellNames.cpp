/*
 * Keeps one label on each inside cell of the running game's board. Each late frame it looks up the
 * board view, rebuilds the labels if the set of cells has changed, and moves them to where the
 * cells now are on the screen. Without a view or a game the set is empty, which clears old labels
 * and leaves nothing to place, so the missing view is not touched.
 */
#include "battle/board/rules/core/PZGameGridCell.h"
#include "battle/board/view/BoardView.h"
#include "engine/input/HitTest.h"
#include "engine/scene/LiveComponents.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/widgets/UiList.h"

namespace {

/// Writes on each cell of the board how plays name it: "C4".
class CellNames : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, pattern);
    }

    void OnCreate() override { names.emplace(pattern, GetObject()); }

    void OnLateFrame() override {
        const Ref<BoardView> view = FindFirst<BoardView>();
        const CellSet cells = view && view->HasGame() ? view->GetGeometry().GetInsideCells() : CellSet();
        // The exchange stores the new set first, because WriteNames reads it from named. Both
        // loops then walk equal sets in the same order, so index pairs each label with its own
        // cell.
        if (std::exchange(named, cells) != cells) WriteNames();
        size_t index = 0;
        for (const CellIndex cell : cells) Place(*names->items[index++], *view, BoardGeometry::GetPlace(cell));
    }

private:
    void WriteNames() {
        names->Clear();
        for (const CellIndex cell : named) names->Create()->SetText(PZGameGridCell::GetGridCellString(cell));
    }

    void Place(Label& name, BoardView& view, Vec2 place) {
        const Vec2 point = view.GetGeometry().GetPoint(place);
        // The board and the labels have different local spaces, so the point goes by way of the
        // screen. If it has no place there, the label stays where it was.
        if (const std::optional<Vec2> onScreen = LocalToScreenPoint(view.GetObject(), Vec3(point, 0)))
            name.GetRect().SetAnchoredPosition(ScreenToLocalPoint(GetObject(), *onScreen));
    }

    Ref<Label> pattern;
    std::optional<UiList<Label>> names;
    CellSet named;
};
COMPONENT(CellNames);

}  // namespace
