/*
 * Turns sections of items into lines of tiles and hands them to the list view, one cell for each
 * line. Adding and clearing only edit `lines` and raise `hasChanged`; `ApplyChanges` passes the
 * result on, at the late frame or sooner when a caller scrolls or asks for tiles. The view then
 * calls back for the length and the cell of a line. Lines of one section share a run, which holds
 * the template and the fill function.
 */
#include "ui/framework/lists/TileList.h"

#include "engine/base/Guard.h"
#include "engine/layout/Layout.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"

COMPONENT(TileList);

namespace {

SceneObject& GetTilePrototype(const ComponentClass& tileClass, std::string_view shortName) {
    if (!shortName.empty()) return UITemplates::RequireTemplate(shortName);
    const UITemplates::Registration* registration = UITemplates::FindRegistration(tileClass);
    if (!registration) Throw("The tile {} needs a SCREEN line", tileClass.name);
    return UITemplates::RequireTemplate(registration->shortName);
}

/// Tells whether the item could be shown.
bool FillTile(SceneObject& tile, const std::function<void(SceneObject&, int)>& fill, int index) {
    bool isFilled = false;
    Guarded(&tile, "Filling a tile", [&] {
        fill(tile, index);
        isFilled = true;
    });
    return isFilled;
}

}  // namespace

void TileList::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, columns, emptyText, view, divider, emptyNotice, emptyLabel);
}

void TileList::Clear() {
    lines.clear();
    itemCount = 0;
    hasChanged = true;
}

void TileList::AddSection(const ComponentClass& tileClass, int count, FillAt fill, const ListSection& section) {
    hasChanged = true;
    if (count == 0) return;
    if (!section.title.empty() && divider.FindPrototype()) {
        const auto writeTitle = [title = section.title](SceneObject& tile, int) {
            tile.GetComponentInChildren<Label>()->SetTemplateText(title);
        };
        // The divider goes in before `itemCount` grows and does not raise it, so it has the same
        // `firstInList` as the section's first line.
        AddRun({divider.FindPrototype(), 1, 1, writeTitle});
    }
    // Below 1 the loop in `AddRun` would never advance.
    const int sectionColumns = std::max(section.columns > 0 ? section.columns : columns, 1);
    AddRun({GetTilePrototype(tileClass, section.tile), count, sectionColumns, std::move(fill)});
    itemCount += count;
}

// With 10 items in 4 columns after 20 earlier items, the lines start at 0, 4 and 8 in the run and
// at 20, 24 and 28 in the list; the last has 2 tiles.
void TileList::AddRun(Run run) {
    const auto shared = std::make_shared<const Run>(std::move(run));
    for (int first = 0; first < shared->count; first += shared->columns) {
        lines.push_back({shared, first, itemCount + first});
    }
}

void TileList::ApplyChanges() {
    if (!std::exchange(hasChanged, false)) return;
    emptyLabel->SetTemplateText(emptyText);
    emptyNotice->SetActive(lines.empty() && !emptyText.empty());
    view->SetDataSource(this);
    view->ReloadData(true);
    if (!Neighbour<ITutorial>().IsFTUEComplete()) view->LockAt(0);
}

// A divider counts as the start of its section's first line, so it comes into view with that line.
void TileList::ScrollTo(int itemIndex) {
    ApplyChanges();
    // `firstInList` never falls from line to line, which both searches need. With starts 0, 4, 8,
    // 8, 12, where the first 8 is a divider, item 9 finds the second 8 and then steps back to
    // index 2.
    const auto after = std::ranges::upper_bound(lines, itemIndex, {}, &Line::firstInList);
    if (after == lines.begin()) return view->SetScrollPosition(0);
    const auto line = std::ranges::lower_bound(lines, std::prev(after)->firstInList, {}, &Line::firstInList);
    view->JumpToDataIndex(static_cast<int>(line - lines.begin()));
}

void TileList::ScrollToEnd() {
    ApplyChanges();
    view->JumpToEnd();
}

float TileList::GetCellViewSize(int lineIndex) {
    // The copy keeps the run alive even if a fill function clears the list.
    const Line line = lines.at(lineIndex);
    const float ownLength = line.run->prototype->GetRect().GetOwnSize()[view->GetAxis()];
    return ownLength > 0 ? ownLength : MeasureLine(line);
}

float TileList::MeasureLine(const Line& line) {
    Ref<SceneObject>& tile = measuringTiles[line.run->prototype.GetId()];
    if (!tile) {
        const Ref<SceneObject> hidden = SceneObject::Create("Measuring", GetObject());
        hidden->SetActive(false);
        tile = Instantiate(*line.run->prototype, hidden);
    }
    float length = 0;
    for (int column = 0; column < line.GetTileCount(); ++column) {
        PlaceTile(tile->GetRect(), *line.run, column, 0);
        if (!FillTile(*tile, line.run->fill, line.firstInRun + column)) continue;
        Layout::RebuildNow(*tile);
        length = std::max(length, Layout::Measure(*tile, view->GetAxis()).preferred);
    }
    return length;
}

Ref<ScrollerTileCellView> TileList::GetCellView(int lineIndex) {
    if (lineIndex >= GetNumberOfCells()) return nullptr;  // The items have changed, and the reload is still to come.
    const Line line = lines[lineIndex];
    const Ref<ScrollerTileCellView> cell = view->GetEmptyCellView(line.run->prototype.GetId(), lineIndex);
    SceneObject& holder = cell->GetObject();
    while (std::ssize(holder.GetChildren()) < line.GetTileCount()) Instantiate(*line.run->prototype, holder);

    // A reused cell can hold more tiles than this line needs; with 4 tiles and a line of 2, the
    // last two are switched off.
    for (int column = 0; column < std::ssize(holder.GetChildren()); ++column) {
        SceneObject& tile = *holder.GetChildren()[column];
        tile.SetActive(column < line.GetTileCount());
        if (!tile.IsActiveSelf()) continue;
        PlaceTile(tile.GetRect(), *line.run, column, holder.GetRect().GetSize()[view->GetAxis()]);
        // A tile that could not be filled is hidden, so that it does not show an earlier item.
        tile.SetActive(FillTile(tile, line.run->fill, line.firstInRun + column));
    }
    return cell;
}

/// Centres the tile in its column of the line.
void TileList::PlaceTile(RectTransform& tile, const Run& run, int column, float length) const {
    const Axis across = view->GetAxis() == Horizontal ? Vertical : Horizontal;
    // A line of n columns has n - 1 gaps, hence the extra spacing. With breadth 390, spacing 10
    // and 4 columns, the pitch is 100 and the room 90; a tile of breadth 50 in column 2 starts at
    // 220.
    const float pitch = (view->GetCellBreadth() + view->spacing) / static_cast<float>(run.columns);
    const float room = pitch - view->spacing;
    const float ownBreadth = run.prototype->GetRect().GetOwnSize()[across];

    Vec2 size(length);
    size[across] = ownBreadth > 0 ? std::min(ownBreadth, room) : room;
    Vec2 corner(0);
    corner[across] = pitch * static_cast<float>(column) + (room - size[across]) / 2;
    constexpr Vec2 upperLeft{0, 1};
    // The corner is counted downwards but y grows upwards, hence the minus; the last term leads
    // from the corner to the tile's pivot.
    tile.Place(upperLeft, upperLeft, Vec2(corner.x, -corner.y) + (tile.GetPivot() - upperLeft) * size, size);
}
