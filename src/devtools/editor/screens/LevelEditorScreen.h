#pragma once

#include "devtools/editor/rules/EditedLevel.h"
#include "devtools/editor/screens/LevelEditorTiles.h"
#include "ui/framework/screens/UIScreen.h"

class EditorBoard;
class PZLevelEditor;
class Selectable;
class TileList;
class Toggle;
struct BlockTemplate;
struct TileTemplate;
struct BoardTemplate;
struct CellDetail;

/// What the designer sees of the `PZLevelEditor`: the board, the tools, and below them one page of things to paint or
/// to set. docs/level-editor.md shows it.
class LevelEditorScreen : public UIScreen {
public:
    enum class ToolMode { Select, Move, Paint, Erase };
    enum class Page { Pieces, Obstacles, Tiles, Falling, Goals, Level };

    void Describe(Fields& f) override;
    void Setup() override;
    Routine PushRoutine(ScreenInfo info) override;
    void OnFrame() override;
    /// The back key first lets go of what is selected.
    void Back() override;

private:
    /// What a stroke of the brush leaves: a piece, a tile, or with neither a kind of ground.
    struct Brush {
        const BlockTemplate* block = nullptr;
        const TileTemplate* tile = nullptr;
        GridCellType ground = GridCellType::Inside;

        bool operator==(const Brush&) const = default;
    };

    // LevelEditorScreen.cpp
    void OnToggleTool(bool isOn);
    void OnTogglePage(bool isOn);
    void OnClickUndo();
    void OnClickRedo();
    void OnClickSave();
    void OnClickTest();
    void OnClickExit();
    void OnClickProblems();
    void ChooseTool(ToolMode newTool);
    void ChooseBrush(const Brush& newBrush);
    void ShowBrush();
    SpritePtr GetPicture(const Brush& someBrush) const;
    static const BoardTemplate* GetTemplate(const Brush& someBrush);

    void OnBoardPressed(CellIndex cell);
    void OnBoardDragged(CellIndex cell);
    void OnBoardReleased();
    void WorkOn(CellIndex cell);
    void Select(CellIndex cell);
    void DragSelected(CellIndex cell);
    /// `from` is what is selected in `origin`.
    void MoveSelected(Int2 offset, const EditedLevel& origin, CellSet from);
    void EraseSelected();
    /// Of everything that has been chosen on the board and in the page.
    void LetGo();
    /// The cells of the piece there, or else only that one.
    CellSet GetWhole(CellIndex cell) const;
    void ShowMarks();
    void Refresh();

    // LevelEditorScreen.Pages.cpp
    void ShowPage();
    void AddBrushes(const std::vector<Brush>& brushes);
    void AddRows(std::string_view title, std::vector<EditorRow::Item> rows);
    void AddSelected();
    void AddFalling();
    void AddGoals();
    void AddGoal(const JsonObject& keys);
    void AddParts(size_t goalIndex, std::vector<EditorRow::Item>& rows);
    void AddFileTiles();
    void AddLevelRows();
    void AddLevels();
    /// Makes one step to undo of it.
    void Edit(const std::function<void(EditedLevel&)>& change);
    EditorRow::Item MakeDetailRow(const CellDetail& detail, CellSet homes);
    EditorRow::Item MakeGoalRow(size_t index);
    /// Changes the pieces that a goal asks for in order.
    void ChangeParts(size_t goal, const std::function<void(std::vector<JsonObject>&)>& change);
    void ChangeNumberOfParts(size_t goal, int way);
    EditorRow::Item MakeTextRow(std::string name, std::string key);
    /// Lets the designer type a number above 0, for an `EditorRow`.
    std::function<void()> AskForNumber(std::string name, int present, std::function<void(int)> set);
    std::vector<int> GetColumns() const;
    void ToggleTarget(CellIndex cell);
    CellSet FindTargets() const;

    Ref<EditorBoard> board;
    Ref<TileList> list;
    Ref<Label> levelName;
    Ref<Selectable> problemsButton;
    Ref<Selectable> undoButton;
    Ref<Selectable> redoButton;
    Ref<Selectable> saveButton;
    std::array<Ref<Toggle>, 4> tools;
    std::array<Ref<Toggle>, 6> pages;

    Ref<PZLevelEditor> editor;
    ToolMode tool = ToolMode::Paint;
    Page page = Page::Pieces;
    Brush brush;
    CellSet selected;
    /// While it is a launcher's, a press on the board chooses its targets.
    CellIndex aimingCell = noCell;
    /// The page of the level lists the levels that can be opened.
    bool isChoosingLevel = false;
    /// The columns for which the page of falling pieces is meant. Empty stands for all.
    CellSet columns;

    // One stroke, from the press to the release.
    CellIndex pressedCell = noCell;
    EditedLevel levelBeforeStroke;
    CellSet selectedBeforeStroke;
    /// The selected pieces follow the pointer.
    bool isCarrying = false;
    EditedLevel::EraseMode eraseMode = EditedLevel::EraseMode::None;
};
