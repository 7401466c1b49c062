/*
 * Draws the edited level at rest and turns the pointer's position into cells. Show sets the
 * geometry first, because the placing of pictures, the veil and the search for a cell all go by
 * it, and then lays out pictures from a pool that is kept from one call to the next. The template
 * of the brush decides both how large the picture under the mouse is and which cell a press means.
 * `pointedCell` ties a press together: it is set on a press, moved by a drag and cleared on
 * release.
 */
#include "devtools/editor/screens/EditorBoard.h"

#include "battle/board/view/BoardFrame.h"
#include "battle/board/view/marks/CellVeil.h"
#include "core/json/FieldReaders.h"
#include "devtools/editor/rules/CheckedLevel.h"
#include "devtools/editor/rules/EditedLevel.h"
#include "engine/canvas/Image.h"
#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

COMPONENT(EditorBoard);

namespace {

constexpr float largestEditedCell = 74;
constexpr float markDarkness = 0.6f;
// Two samples for each cell of the largest grid side, so that a drag along a whole row in one
// event still touches every cell of it.
constexpr int stepsOfDrag = 2 * maxGridSize;

}  // namespace

void EditorBoard::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, frame, pictureLayer, pictureTemplate, veil, brush, wall, passage);
}

void EditorBoard::Show(const EditedLevel& level, const CheckedLevel& checked) {
    geometry = BoardGeometry(level.GetCells(), GetRect().GetSize(), largestEditedCell);
    frame->SetGeometry(geometry);
    // Starts the pool from its first picture again; AddPicture counts this up.
    usedPictures = 0;
    for (const CellIndex cell : level.GetCells()) {
        const GridCellType ground = level.GetGround(cell);
        if (ground != GridCellType::Inside) AddPicture(GetGroundPicture(ground), cell, nullptr, 1, 0);
    }
    // From here on the order of the calls is the order of drawing: groups, tiles below, pieces,
    // tiles above.
    const PZGameBoard& board = checked.board->GetBoard();
    for (const CellIndex cell : board.GetGroupCells()) AddLook(board.GetGridCell(cell)->GetGroup()->GetLook(), cell, 1);
    AddTiles(checked, "under");
    for (const CellIndex cell : board.GetHomeCells()) {
        // A tile can ask for the piece on it to be drawn smaller or larger; without the key or
        // without a tile the scale is 1.
        const Tile* tile = board.GetTile(cell);
        AddLook(board.GetBlock(cell)->GetLook(), cell,
                tile ? QZUtils::LoadFloat(tile->GetTemplate().keys, "pieceScale", 1) : 1);
    }
    AddTiles(checked, "over");
    // Pictures left from a fuller board would otherwise still be seen.
    for (size_t spare = usedPictures; spare < pictures.size(); ++spare) pictures[spare]->GetObject().SetActive(false);
}

SpritePtr EditorBoard::GetGroundPicture(GridCellType ground) const {
    // All ground but a passage gets the wall, even Inside, so Show asks for the ground first.
    return ground == GridCellType::Outside_PassThrough ? passage : wall;
}

void EditorBoard::AddTiles(const CheckedLevel& checked, std::string_view layer) {
    const PZGameBoard& board = checked.board->GetBoard();
    for (const CellIndex cell : board.GetTiledCells()) {
        const BoardLook look = board.GetTile(cell)->GetLook();
        // A tile whose template names no layer counts as "under".
        if (QZUtils::LoadString(look.boardTemplate->keys, "layer", "under") == layer) AddLook(look, cell, 1);
    }
}

void EditorBoard::AddLook(const BoardLook& look, CellIndex cell, float scale) {
    AddPicture(Sprite::Load(look.boardTemplate->GetPicture(look)), cell, look.boardTemplate, scale, look.degrees);
}

void EditorBoard::AddPicture(SpritePtr sprite, CellIndex cell, const BoardTemplate* boardTemplate, float scale,
                             float degrees) {
    // Pictures are made only when the pool is used up. A used one still has its old sprite, angle
    // and place, so each of these is set anew below.
    if (usedPictures == pictures.size()) pictures.push_back(pictureTemplate.Instantiate(pictureLayer));
    Image& image = *pictures[usedPictures++];
    image.GetObject().SetActive(true);
    image.SetSprite(std::move(sprite));
    image.GetTransform().SetLocalEulerAngles({0, 0, degrees});
    Place(image, cell, boardTemplate, scale);
}

void EditorBoard::Place(Image& image, CellIndex cell, const BoardTemplate* boardTemplate, float scale) const {
    image.GetRect().SetSizeDelta(BoardGeometry::GetSpan(boardTemplate) * geometry.GetCellSize() * scale);
    image.GetRect().SetAnchoredPosition(geometry.GetPoint(BoardGeometry::GetPlace(cell), boardTemplate));
}

void EditorBoard::Mark(CellSet chosen, CellSet darkened) {
    // Starts at zero for every cell, so cells outside of `darkened` stay bright.
    CellVeil::Darkness darkness{};
    for (const CellIndex cell : darkened) darkness[cell] = markDarkness;
    veil->GetObject().SetActive(true);
    veil->Show(geometry, darkness, chosen);
}

void EditorBoard::SetBrush(SpritePtr picture, const BoardTemplate* boardTemplate) {
    brush->SetSprite(std::move(picture));
    brushTemplate = boardTemplate;
}

// A large piece under the brush keeps off the right and lower edge.
CellIndex EditorBoard::FindCell(Vec2 screenPoint) const {
    const CellIndex cell = geometry.FindCell(ScreenToLocalPoint(GetObject(), screenPoint));
    if (cell == noCell) return noCell;
    // With a last column of 8 and a brush two cells wide this gives 8 - 2 + 1 = 7, so a mouse over
    // column 8 still means column 7.
    const Int2 last(geometry.GetLastPlace() - BoardGeometry::GetSpan(brushTemplate) + 1.f);
    return CellAt(std::min(GetColumn(cell), last.x), std::min(GetRow(cell), last.y));
}

void EditorBoard::OnFrame() {
    const std::optional<Vec2> mouse = GetInput().GetMousePosition();
    // Without a mouse, without a brush picture or beside the board there is no cell, and the brush
    // is hidden.
    const CellIndex cell = mouse && brush->GetSprite() ? FindCell(*mouse) : noCell;
    brush->GetObject().SetActive(cell != noCell);
    if (cell != noCell) Place(*brush, cell, brushTemplate, 1);
}

void EditorBoard::OnPointerDown(PointerEvent& event) {
    // Set even when the press missed the board: noCell then makes the drag and the release that
    // follow do nothing.
    pointedCell = FindCell(event.position);
    if (pointedCell != noCell) pressed.Raise(pointedCell);
}

void EditorBoard::OnDrag(PointerEvent& event) {
    if (pointedCell == noCell) return;
    // A quick finger leaves out no cell on its way.
    const Vec2 start = event.position - event.delta;
    // Begins at 1, since the start is where the event before ended. A way that leaves the board
    // keeps the last cell, so coming back into that one is not told again.
    for (int step = 1; step <= stepsOfDrag; ++step) {
        const CellIndex cell = FindCell(glm::mix(start, event.position, static_cast<float>(step) / stepsOfDrag));
        if (cell == noCell || cell == pointedCell) continue;
        pointedCell = cell;
        draggedOver.Raise(cell);
    }
}

void EditorBoard::OnPointerUp(PointerEvent&) {
    // The cell is cleared before the event is raised, and a second release raises nothing.
    if (std::exchange(pointedCell, noCell) != noCell) released.Raise();
}
