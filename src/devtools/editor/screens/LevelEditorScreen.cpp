/*
 * Turns pointer strokes, keys and button presses into edits of the level that the editor holds,
 * and shows the outcome on the board and in the page below. A press starts a stroke and keeps
 * copies of the level and the selection, drags work from them, and the release ends it through
 * `EndStroke`. Edits go through `Change`, while `Refresh`, connected to the editor's `changed`
 * signal, trims the selection and redraws. The tool, the page and the aiming cell together decide
 * what a press means, so changing one of them also updates the marks.
 */
#include "devtools/editor/screens/LevelEditorScreen.h"

#include <fmt/ranges.h>

#include "battle/board/rules/level/BoardContent.h"
#include "battle/board/view/GoalPictures.h"
#include "core/json/FieldReaders.h"
#include "core/text/QelLocalization.h"
#include "devtools/editor/PZLevelEditor.h"
#include "devtools/editor/screens/EditorBoard.h"
#include "devtools/screens/TempPopup.h"
#include "engine/input/Input.h"
#include "engine/input/InputModule.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "engine/widgets/Toggle.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

ScreenInfo MakeLevelEditorSample() {
    return ScreenInfo().Add("Level", std::string("32-turntables"));
}

// The corners may come in either order and both belong to the area, hence the + 1: columns 5 and 2
// give left 2 and width 4. The braces matter, because `std::minmax` of a list returns values,
// while its two-argument form returns references that could dangle.
CellSet MakeArea(CellIndex from, CellIndex to) {
    const auto [left, right] = std::minmax({GetColumn(from), GetColumn(to)});
    const auto [top, bottom] = std::minmax({GetRow(from), GetRow(to)});
    return CellSet::OfArea(left, top, right - left + 1, bottom - top + 1);
}

// The index of the first toggle that is on becomes the enum value, so the toggles must stand in
// the order of the enumerators. With none on, the result is `count`, which is no valid choice;
// callers therefore ask only after a toggle was turned on.
template <class Choice, size_t count>
Choice FindChosen(const std::array<Ref<Toggle>, count>& toggles) {
    const auto chosen = std::ranges::find_if(toggles, [](Ref<Toggle> toggle) { return toggle->IsOn(); });
    return static_cast<Choice>(chosen - toggles.begin());
}

}  // namespace

SCREEN("level_editor", LevelEditorScreen, MakeLevelEditorSample);

void LevelEditorScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, board, list, levelName, problemsButton, undoButton, redoButton, saveButton, tools, pages);
    ACTIONS(f, OnToggleTool, OnTogglePage, OnClickUndo, OnClickRedo, OnClickSave, OnClickTest, OnClickExit,
            OnClickProblems);
}

void LevelEditorScreen::Setup() {
    editor = PZLevelEditor::Instance();
    // The handlers for undo, redo and save redraw nothing themselves and rely on this signal.
    editor->changed.Connect(this, &LevelEditorScreen::Refresh);
    board->pressed.Connect(this, &LevelEditorScreen::OnBoardPressed);
    board->draggedOver.Connect(this, &LevelEditorScreen::OnBoardDragged);
    board->released.Connect(this, &LevelEditorScreen::OnBoardReleased);
}

Routine LevelEditorScreen::PushRoutine(ScreenInfo info) {
    // Without a "Level" key the editor keeps the level it already has.
    if (info.KeyExists("Level")) editor->Open(info.Get<std::string>("Level"));
    ChooseBrush({.block = editor->GetContent().FindGemTemplate(GemType::Red)});
    // The editor remembers the page index that `OnTogglePage` stored, so a new screen starts on
    // the page last used.
    pages[editor->page]->SetOn(true);
    Refresh();
    co_await UIScreen::PushRoutine(info);
}

void LevelEditorScreen::Refresh() {
    const EditedLevel& level = editor->GetLevel();
    board->Show(level, editor->GetCheckedLevel());
    const std::string title = QelLocalization::Get(QZUtils::LoadString(level.common, "name", ""));
    levelName->SetText(fmt::format("{}{}", title, editor->IsModified() ? " *" : ""));
    const std::vector<std::string> faults = editor->GetCheckedLevel().FindProblems();
    const Ref<Plate> problems = problemsButton->GetComponentInChildren<Plate>();
    problems->SetCaption(faults.empty() ? "Ready to play" : faults.front());
    problems->SetStyle(faults.empty() ? "green" : "red");
    undoButton->SetInteractable(editor->CanUndo());
    redoButton->SetInteractable(editor->CanRedo());
    saveButton->SetInteractable(editor->IsModified());
    // An undo or an edit can take cells out of the level. Both the selection and the aim must be
    // trimmed before `ShowMarks` and `ShowPage` read them.
    selected &= level.GetCells();
    if (!selected.Contains(aimingCell)) aimingCell = noCell;
    ShowMarks();
    ShowPage();
}

// Tools and brushes.

void LevelEditorScreen::OnToggleTool(bool isOn) {
    if (isOn) ChooseTool(FindChosen<ToolMode>(tools));
}

void LevelEditorScreen::ChooseTool(ToolMode newTool) {
    tool = newTool;
    // Notifying here would lead through `OnToggleTool` back into this method.
    tools[static_cast<size_t>(tool)]->SetOnWithoutNotify(true);
    ShowBrush();
    // Only Select and Move work with a selection, so the other tools drop it.
    if (tool != ToolMode::Select && tool != ToolMode::Move) selected = {};
    aimingCell = noCell;
    ShowMarks();
    ShowPage();
}

void LevelEditorScreen::ShowBrush() {
    // On the Falling page a press picks columns instead of painting, so no brush is shown there.
    // As this depends on tool and page, a change of either must call this method.
    const bool paints = tool == ToolMode::Paint && page != Page::Falling;
    board->SetBrush(paints ? GetPicture(brush) : nullptr, paints ? GetTemplate(brush) : nullptr);
}

void LevelEditorScreen::ChooseBrush(const Brush& newBrush) {
    brush = newBrush;
    ChooseTool(ToolMode::Paint);
}

SpritePtr LevelEditorScreen::GetPicture(const Brush& someBrush) const {
    if (someBrush.block) return GoalPictures::Get(*someBrush.block);
    if (someBrush.tile) return GoalPictures::Get(*someBrush.tile);
    return board->GetGroundPicture(someBrush.ground);
}

// Null for a brush of ground, which has neither block nor tile.
const BoardTemplate* LevelEditorScreen::GetTemplate(const Brush& someBrush) {
    if (someBrush.block) return someBrush.block;
    return someBrush.tile;
}

// The pointer on the board.

CellSet LevelEditorScreen::GetWhole(CellIndex cell) const {
    const BoardContent& content = editor->GetContent();
    const EditedLevel& level = editor->GetLevel();
    const CellIndex home = level.FindHomeOfBlock(cell, content);
    // A shape is relative to its home cell and has to be moved there to give cells of the board.
    return home == noCell ? CellSet::Of(cell) : level.FindBlock(home, content)->shape.MovedTo(home);
}

void LevelEditorScreen::OnBoardPressed(CellIndex cell) {
    if (page == Page::Falling) {
        // The exclusive or makes a second press on a column take it out again. This return and the
        // next one leave `pressedCell` unset, so the drags and the release that follow do nothing.
        columns ^= GetColumnCells(GetColumn(cell));
        return Refresh();
    }
    if (aimingCell != noCell) return ToggleTarget(cell);
    pressedCell = cell;
    levelBeforeStroke = editor->GetLevel();
    eraseMode = EditedLevel::EraseMode::None;
    // What is selected already can be dragged away at once.
    const bool takesSelected = selected.Contains(cell) && !GetInput().IsAddKeyDown();
    isCarrying = tool == ToolMode::Move || (tool == ToolMode::Select && takesSelected);
    // Move picks up the piece under the pointer if it was not selected. This must come before the
    // copy below, since that copy is what `DragSelected` moves.
    if (isCarrying && !takesSelected) selected = GetWhole(cell);
    selectedBeforeStroke = selected;
    // Carrying changes nothing until the pointer is dragged, while the other tools work on the
    // pressed cell at once.
    isCarrying ? ShowMarks() : WorkOn(cell);
}

void LevelEditorScreen::OnBoardDragged(CellIndex cell) {
    if (pressedCell != noCell) WorkOn(cell);
}

void LevelEditorScreen::OnBoardReleased() {
    // Clears the stroke and tells in one step whether there was one, so `EndStroke` is not called
    // for presses that only picked columns or targets.
    if (std::exchange(pressedCell, noCell) != noCell) editor->EndStroke();
}

void LevelEditorScreen::WorkOn(CellIndex cell) {
    const BoardContent& content = editor->GetContent();
    if (isCarrying) return DragSelected(cell);
    switch (tool) {
    case ToolMode::Select:
    case ToolMode::Move: return Select(cell);
    case ToolMode::Paint:
        editor->Change([&](EditedLevel& level) {
            if (brush.block) return level.PaintBlock(*brush.block, cell, content);
            if (brush.tile) return level.PaintTile(*brush.tile, cell, content);
            return level.PaintGround(brush.ground, cell, content);
        });
        break;
    case ToolMode::Erase:
        editor->Change([&](EditedLevel& level) { return level.Erase(cell, eraseMode, content); });
        break;
    }
}

// A press selects one piece, and a drag all in its rectangle. With shift they join the others, or leave them.
void LevelEditorScreen::Select(CellIndex cell) {
    const CellSet picked = cell == pressedCell ? GetWhole(cell) : MakeArea(pressedCell, cell);
    selected = picked;
    if (GetInput().IsAddKeyDown()) {
        // Working from the selection before the stroke lets a shrinking rectangle give cells back.
        // A piece leaves only while the pointer is on the pressed cell; dragging further joins the
        // rectangle instead.
        const bool leaves = cell == pressedCell && selectedBeforeStroke.Contains(picked);
        selected = leaves ? selectedBeforeStroke - picked : selectedBeforeStroke | picked;
    }
    ShowMarks();
    ShowPage();
    list->ScrollTo(0);
}

void LevelEditorScreen::DragSelected(CellIndex cell) {
    // Measured from the press, not from the last drag: pressed at column 2, row 5 and now at
    // column 4, row 4 gives (2, -1).
    const Int2 offset(GetColumn(cell) - GetColumn(pressedCell), GetRow(cell) - GetRow(pressedCell));
    MoveSelected(offset, levelBeforeStroke, selectedBeforeStroke);
}

void LevelEditorScreen::MoveSelected(Int2 offset, const EditedLevel& origin, CellSet from) {
    const bool hasMoved = editor->Change([&](EditedLevel& level) {
        // Each step starts again from `origin`, so positions passed on the way leave no trace. An
        // offset of zero restores `origin` and counts as success, which brings the marks back as
        // well.
        level = origin;
        return offset == Int2(0) || level.Move(from, offset, editor->GetContent());
    });
    if (!hasMoved) return;
    // `from` is a copy, so it stays whole even if a `Refresh` during the change trims `selected`.
    // After a refused move this is not reached, and the selection stays where it last was.
    selected = {};
    for (const CellIndex cell : from) selected |= CellSet::Of(OffsetCell(cell, offset.x, offset.y));
    ShowMarks();
}

void LevelEditorScreen::EraseSelected() {
    editor->Change([&](EditedLevel& level) {
        auto mode = EditedLevel::EraseMode::None;
        bool hasErased = false;
        // `|=` calls `Erase` for every cell, where `||` would stop calling it after the first
        // success.
        for (const CellIndex cell : selected) hasErased |= level.Erase(cell, mode, editor->GetContent());
        return hasErased;
    });
    editor->EndStroke();
}

void LevelEditorScreen::ShowMarks() {
    const CellSet all = editor->GetLevel().GetCells();
    // The rows above `topRow`: with a `topRow` of 3 these are rows 0 to 2.
    const CellSet hidden = CellSet::OfArea(0, 0, maxGridSize, editor->GetCheckedLevel().def->topRow);
    if (page == Page::Falling) {
        // With no column chosen the page applies to all of them, so the others are not set apart.
        board->Mark(columns & all, columns.IsEmpty() ? hidden : all - columns);
    } else {
        board->Mark(aimingCell == noCell ? selected : FindTargets(), hidden);
    }
}

// The plates and the keyboard.

void LevelEditorScreen::OnTogglePage(bool isOn) {
    if (!isOn) return;
    page = FindChosen<Page>(pages);
    editor->page = static_cast<size_t>(page);
    // Chosen columns matter on the Falling page and chosen cells on the others, so neither is
    // carried over.
    LetGo();
    ShowBrush();
    ShowMarks();
    ShowPage();
    list->ScrollTo(0);
}

void LevelEditorScreen::OnClickUndo() {
    editor->Undo();
}

void LevelEditorScreen::OnClickRedo() {
    editor->Redo();
}

void LevelEditorScreen::OnClickSave() {
    editor->SaveLevel();
}

void LevelEditorScreen::OnClickTest() {
    if (!editor->GetCheckedLevel().ValidateGoals().empty()) pages[static_cast<size_t>(Page::Goals)]->SetOn(true);
    editor->TestLevel();
}

void LevelEditorScreen::OnClickExit() {
    editor->Exit();
}

// Faults of goals are mended on their page, and stand there too.
void LevelEditorScreen::OnClickProblems() {
    const CheckedLevel& checked = editor->GetCheckedLevel();
    const std::vector<std::string> faults = checked.FindProblems();
    if (!checked.ValidateGoals().empty()) {
        pages[static_cast<size_t>(Page::Goals)]->SetOn(true);
    } else {
        TempPopup::Instance()->ShowPopup(
            faults.empty() ? "Nothing is wrong with this level." : fmt::format("{}", fmt::join(faults, "\n")), {"OK"});
    }
}

void LevelEditorScreen::Back() {
    // The first press only lets go, and the next one leaves the editor.
    if ((selected | columns).IsEmpty() && !isChoosingLevel) return editor->Exit();
    LetGo();
    ShowMarks();
    ShowPage();
}

void LevelEditorScreen::LetGo() {
    selected = columns = {};
    aimingCell = noCell;
    isChoosingLevel = false;
}

void LevelEditorScreen::OnFrame() {
    const Ref<TempPopup> popup = TempPopup::FindInstance();
    // Keys wait while a popup is shown, something has the input focus or a stroke is under way. An
    // undo during a drag would be overwritten by the next step, which starts from
    // `levelBeforeStroke`.
    if ((popup && popup->IsShown()) || GetInputModule().GetSelected() || pressedCell != noCell) return;
    const Input& keys = GetInput();
    if (keys.WasControlPressed('z')) editor->Undo();
    if (keys.WasControlPressed('y')) editor->Redo();
    if (keys.WasControlPressed('s')) editor->SaveLevel();
    if (keys.WasKeyPressed(Key::SelectAll)) {
        ChooseTool(ToolMode::Select);
        selected = editor->GetLevel().GetCells();
        ShowMarks();
    }
    if (keys.WasKeyPressed(Key::Delete) || keys.WasKeyPressed(Key::Backspace)) EraseSelected();
    constexpr std::array<std::pair<Key, Int2>, 4> ways{
        {{Key::Left, {-1, 0}}, {Key::Right, {1, 0}}, {Key::Up, {0, -1}}, {Key::Down, {0, 1}}}};
    for (const auto& [key, way] : ways) {
        if (!keys.WasKeyPressed(key) || selected.IsEmpty()) continue;
        // The copy keeps the origin apart from the level that `Change` is altering. Each arrow key
        // ends its own stroke.
        MoveSelected(way, EditedLevel(editor->GetLevel()), selected);
        editor->EndStroke();
    }
    for (const Keystroke& stroke : keys.GetKeystrokes()) {
        // The position of a letter is the value of its `ToolMode`: "b" is at 2, which is Paint.
        // Both orders must stay the same.
        constexpr std::string_view toolLetters = "vmbe";
        // The length is tested because `find` also matches longer runs such as "mb", and finds an
        // empty text at 0.
        const size_t letter = stroke.text.size() == 1 ? toolLetters.find(stroke.text) : toolLetters.npos;
        if (letter != toolLetters.npos) ChooseTool(static_cast<ToolMode>(letter));
        if (stroke.text == "p") OnClickTest();
    }
}
