// The pages below the board: palettes, and lists of what can be set.

#include "devtools/editor/screens/LevelEditorScreen.h"

#include <fmt/ranges.h>

#include "battle/board/rules/level/BoardContent.h"
#include "battle/board/view/GoalPictures.h"
#include "core/json/FieldReaders.h"
#include "core/text/QelLocalization.h"
#include "core/util/Strings.h"
#include "devtools/editor/PZLevelEditor.h"
#include "devtools/editor/rules/CellDetails.h"
#include "devtools/editor/rules/EditorTitles.h"
#include "devtools/editor/rules/FallingPieces.h"
#include "devtools/editor/rules/GoalChoices.h"
#include "devtools/editor/rules/NumberedEntries.h"
#include "devtools/screens/TempPopup.h"
#include "ui/framework/lists/TileList.h"

namespace {

using RowItem = EditorRow::Item;
using PaletteItem = EditorBrushTile::Item;

constexpr int tilesInALine = 6;
constexpr int filesInALine = 3;

}  // namespace

// One change that is complete in itself and cannot be refused. Where a change may be refused, or
// two belong together, editor->Change is called directly and EndStroke follows once at the end.
void LevelEditorScreen::Edit(const std::function<void(EditedLevel&)>& change) {
    editor->Change([&](EditedLevel& level) {
        change(level);
        return true;
    });
    editor->EndStroke();
}

void LevelEditorScreen::ShowPage() {
    const BoardContent& content = editor->GetContent();
    list->Clear();
    // The rows for the selection stand above the content of whichever page is open.
    if (!selected.IsEmpty()) AddSelected();
    std::vector<Brush> brushes;
    switch (page) {
    case Page::Pieces:
        for (const BlockTemplate& block : content.GetBlockTemplates()) {
            // Loot is a gem by its block type, but is not offered as a brush.
            if (block.blockType == BlockType::Gem && block.gemType != GemType::Loot)
                brushes.push_back({.block = &block});
        }
        return AddBrushes(brushes);
    case Page::Obstacles:
        for (const BlockTemplate& block : content.GetBlockTemplates()) {
            if (block.blockType == BlockType::Obstacle) brushes.push_back({.block = &block});
        }
        return AddBrushes(brushes);
    case Page::Tiles:
        brushes = {{.ground = GridCellType::Outside_Blocking}, {.ground = GridCellType::Outside_PassThrough}};
        for (const TileTemplate& tile : content.GetTileTemplates()) brushes.push_back({.tile = &tile});
        return AddBrushes(brushes);
    case Page::Falling: return AddFalling();
    case Page::Goals: return AddGoals();
    case Page::Level:
        // While a level is being chosen, the list of levels takes the place of everything else on
        // this page.
        if (isChoosingLevel) return AddLevels();
        AddFileTiles();
        return AddLevelRows();
    }
}

void LevelEditorScreen::AddBrushes(const std::vector<Brush>& brushes) {
    std::vector<PaletteItem> tiles;
    for (const Brush& item : brushes) {
        // A brush without a block and a tile is one for the ground, so these two names only last
        // for such brushes.
        std::string name = item.ground == GridCellType::Outside_PassThrough ? "Gap" : "Hole";
        if (item.block) name = GetEditorTitle(*item.block);
        if (item.tile) name = GetEditorTitle(*item.tile);
        // The brush in use is only marked while painting; with another tool no tile is. The action
        // takes its own copy of the brush, because `brushes` is gone by the time of a tap.
        tiles.push_back({GetPicture(item), std::move(name), tool == ToolMode::Paint && item == brush,
                         [this, item] { ChooseBrush(item); }});
    }
    list->Add<EditorBrushTile>(std::move(tiles), &EditorBrushTile::Show,
                               {.columns = tilesInALine, .tile = "level_editor_brush"});
}

void LevelEditorScreen::AddRows(std::string_view title, std::vector<EditorRow::Item> rows) {
    list->Add<EditorRow>(std::move(rows), &EditorRow::Show, {.title = std::string(title)});
}

// What is selected.

EditorRow::Item LevelEditorScreen::MakeDetailRow(const CellDetail& detail, CellSet homes) {
    // The first cell speaks for all of them. A step then gives every cell the same choice, even if
    // they differed before.
    const int choice = detail.GetChoice(editor->GetLevel().cells[homes.GetFirst()]);
    const int count = static_cast<int>(detail.choices.size());
    return {.name = detail.name,
            .value = detail.choices[choice].name,
            .step = [this, detail, homes, choice, count](int direction) {
                // Adding the count keeps the sum from going below zero: with three choices, a step
                // back from 0 gives (0 - 1 + 3) % 3 = 2.
                const int next = (choice + direction + count) % count;
                Edit([&](EditedLevel& level) {
                    for (const CellIndex home : homes) detail.SetChoice(level.cells[home], next);
                });
            }};
}

// Only what all selected pieces have in common can be set; without pieces, the tiles count.
void LevelEditorScreen::AddSelected() {
    const EditedLevel& level = editor->GetLevel();
    const BoardContent& content = editor->GetContent();
    const CellSet blocks = selected.Where([&](CellIndex cell) { return level.FindBlock(cell, content) != nullptr; });
    const CellSet tiles = selected.Where([&](CellIndex cell) { return level.FindTile(cell, content) != nullptr; });
    std::vector<RowItem> rows;
    // Makes the rows for one kind, that of the first selected cell. Cells with another template
    // are left out of the change: with two pieces of one kind and one of another selected, a step
    // changes only those that are like the first.
    const auto add = [&](CellSet homes, const auto& find) {
        if (homes.IsEmpty()) return;
        const auto* kind = find(homes.GetFirst());
        const CellSet alike = homes.Where([&](CellIndex cell) { return find(cell) == kind; });
        for (const CellDetail& detail : CellDetails::List(*kind)) {
            rows.push_back(MakeDetailRow(detail, alike));
            rows.back().picture = GoalPictures::Get(*kind);
        }
    };
    add(blocks, [&](CellIndex cell) { return level.FindBlock(cell, content); });
    add(tiles, [&](CellIndex cell) { return level.FindTile(cell, content); });
    const CellIndex home = blocks.GetFirst();
    // Only the first selected piece is asked, and it is also the one whose targets are set.
    if (home != noCell && level.FindBlock(home, content)->obstacleType == ObstacleType::Missiles) {
        rows.push_back({.name = "Targets",
                        .note = aimingCell == noCell ? "Choose what it hits" : "Tap them on the board, then the pencil",
                        .change = [this, home] {
                            // The same row starts and ends the aiming, so a second tap gives the
                            // cell up again.
                            aimingCell = aimingCell == noCell ? home : noCell;
                            Refresh();
                        }});
    }
    if (!(blocks | tiles).IsEmpty()) {
        // The number is that of the pieces, and that of the tiles only where no piece is selected.
        rows.push_back({.name = "Take away",
                        .note = fmt::format("{} selected", (blocks.IsEmpty() ? tiles : blocks).GetCount()),
                        .remove = [this] { EraseSelected(); }});
    }
    AddRows("", std::move(rows));
}

CellSet LevelEditorScreen::FindTargets() const {
    CellSet targets;
    // Needs a cell that is being aimed from, since `aimingCell` is used as an index here.
    const JsonObject& keys = editor->GetLevel().cells[aimingCell];
    for (const std::string& name : Split(QZUtils::LoadString(keys, CellDetails::targetsKey, ""), ','))
        targets |= CellSet::Of(PZGameGridCell::ParseGridCellString(name));
    return targets;
}

void LevelEditorScreen::ToggleTarget(CellIndex cell) {
    CellSet targets = FindTargets();
    // Takes the cell out if it was a target and puts it in if not, so two taps on one cell cancel
    // out.
    targets ^= CellSet::Of(cell);
    std::vector<std::string> names;
    // The names are written in the order of the set and not of the taps.
    for (const CellIndex target : targets) names.push_back(PZGameGridCell::GetGridCellString(target));
    Edit([&](EditedLevel& level) {
        level.cells[aimingCell][CellDetails::targetsKey] = fmt::format("{}", fmt::join(names, ","));
    });
}

// What falls.

std::vector<int> LevelEditorScreen::GetColumns() const {
    std::vector<int> chosen;
    for (int column = 0; column < editor->GetLevel().GetWidth(); ++column) {
        // A chosen column is kept as its cell in row 0. With none chosen the page stands for all
        // columns.
        if (columns.IsEmpty() || columns.Contains(CellAt(column, 0))) chosen.push_back(column);
    }
    return chosen;
}

void LevelEditorScreen::AddFalling() {
    // The actions below run later, when the editor may have a newer checked level, so they share
    // in owning the one that the rows were made from.
    const std::shared_ptr<const LevelBoardDef> def = editor->GetCheckedLevel().def;
    const auto setWeight = [this, def](const BlockTemplate* block, int weight, const std::vector<int>& where) {
        editor->Change([&](EditedLevel& level) {
            // Stops at the first column that would be left with nothing to fall, and hands that
            // "no" on to the editor as the answer of the whole change.
            return std::ranges::all_of(
                where, [&](int column) { return FallingPieces::SetWeight(level, *def, column, *block, weight); });
        });
        editor->EndStroke();
    };
    std::vector<RowItem> rows;
    std::vector<const BlockTemplate*> falling;
    // The actions copy the kind, because the list that Find returns does not outlive this loop.
    for (const FallingPieces::Kind& kind : FallingPieces::Find(*def, GetColumns())) {
        falling.push_back(kind.block);
        // All columns of the kind get the same weight on a step. If it weighs 1 in one and 3 in
        // another, the row shows 3, and a step up sets both to 4. Steps end at 1; only removing
        // gives 0, which takes the piece out.
        rows.push_back({.picture = GoalPictures::Get(*kind.block),
                        .name = GetEditorTitle(*kind.block),
                        .note = fmt::format("{:.0f} of 100 pieces", kind.percentage),
                        .value = fmt::format("× {}", kind.weight),
                        .step = [setWeight, kind](
                                    int way) { setWeight(kind.block, std::max(kind.weight + way, 1), kind.columns); },
                        .remove = [setWeight, kind] { setWeight(kind.block, 0, kind.columns); }});
        // Rows for limits are only made for obstacles.
        if (kind.block->blockType != BlockType::Obstacle) continue;
        const auto addLimit = [&](std::string name, FallingPieces::Limit limit, int most) {
            rows.push_back({.name = std::move(name),
                            .note = GetEditorTitle(*kind.block),
                            .value = most < 0 ? "any" : std::to_string(most),
                            .step = [this, kind, limit, most](int way) {
                                // From "any" a step either way leads to 1. From 1 a step down
                                // gives 0, which is turned into -1 and lifts the limit, so a limit
                                // of 0 cannot be set here.
                                const int next = most < 0 ? 1 : most + way;
                                Edit([&](EditedLevel& level) {
                                    FallingPieces::SetLimit(level, *kind.block, limit, next < 1 ? -1 : next);
                                });
                            }});
        };
        addLimit("At most at once", FallingPieces::Limit::AtOnce, kind.maxBoardCount);
        addLimit("At most in the level", FallingPieces::Limit::InLevel, kind.maxSpawnsPerLevel);
    }
    // Taken before the next row is added. A new kind goes to the end of a column's list, so with
    // one column its row comes where "New pieces fall" stands now.
    const int newRow = static_cast<int>(rows.size());
    // The first column decides what the row shows, and a tap gives all columns the opposite of it,
    // even those that differed.
    const bool isOpen = def->spawners[GetColumns().front()].spawningEnabled;
    rows.push_back({.name = "New pieces fall", .value = isOpen ? "yes" : "no", .tapValue = [this, isOpen] {
                        Edit([&](EditedLevel& level) {
                            for (const int column : GetColumns()) level.spawners[column]["spawningEnabled"] = !isOpen;
                        });
                    }});
    AddRows(columns.IsEmpty() ? "Falls into all columns. Tap columns to choose some" : "Falls into the chosen columns",
            std::move(rows));

    std::vector<PaletteItem> tiles;
    for (const BlockTemplate& block : editor->GetContent().GetBlockTemplates()) {
        const bool canFall = block.blockType != BlockType::Item && block.gemType != GemType::Loot && !block.IsLarge() &&
                             block.model->canBeDropped;
        // A piece that falls into just one of the columns already has a row above, so it is not
        // offered again for the others.
        if (!canFall || std::ranges::count(falling, &block) > 0) continue;
        // `block` is held by reference, so the templates of the content must outlive these tiles.
        tiles.push_back({GoalPictures::Get(block), GetEditorTitle(block), false, [this, setWeight, &block, newRow] {
                             setWeight(&block, 1, GetColumns());
                             list->ScrollTo(newRow);
                         }});
    }
    list->Add<EditorBrushTile>(std::move(tiles), &EditorBrushTile::Show,
                               {.title = "Let more fall", .columns = tilesInALine, .tile = "level_editor_brush"});
}

// Goals.

EditorRow::Item LevelEditorScreen::MakeGoalRow(size_t index) {
    const CheckedLevel& checked = editor->GetCheckedLevel();
    const BoardContent& content = editor->GetContent();
    // The goals, their faults and the goals in the edited level must stand in the same order,
    // since one index is used for all three.
    const GoalInfo& goal = checked.def->goals[index];
    const std::optional<GoalFault>& fault = checked.goalFaults[index];
    const int count = goal.GetTargetCount();
    const auto step = [this, index, goal, count](int way) {
        // Pieces in order have no number of their own. Their count is the length of the list, so a
        // step adds or takes away a part.
        if (goal.goalType == GoalType::AssemblePieces) return ChangeNumberOfParts(index, way);
        Edit([&](EditedLevel& level) {
            // The count is the one from when the row was made, and StepCount decides where it ends
            // and whether "all" can be reached.
            level.goals[index][GoalChoices::GetCountKey(goal.goalType)] = GoalChoices::StepCount(goal, count, way);
        });
    };
    const auto setCount = [this, index, goal](int number) {
        Edit([&](EditedLevel& level) { level.goals[index][GoalChoices::GetCountKey(goal.goalType)] = number; });
    };
    const std::string title = GetEditorTitle(goal, content);
    // Goes by the index, which is only right until a goal before this one is removed; the rows
    // have to be made anew after that.
    const auto remove = [this, index] {
        Edit([&](EditedLevel& level) { level.goals.erase(level.goals.begin() + static_cast<ptrdiff_t>(index)); });
    };
    return {.picture = GoalPictures::Get(goal, content),
            .name = title,
            .note = fault ? fault->hint : "",
            .isFaulty = fault.has_value(),
            .value = count < 0 ? "all" : std::to_string(count),
            .tapValue = goal.goalType == GoalType::AssemblePieces ? nullptr : AskForNumber(title, count, setCount),
            .step = step,
            .remove = remove};
}

void LevelEditorScreen::ChangeParts(size_t goal, const std::function<void(std::vector<JsonObject>&)>& change) {
    Edit([&](EditedLevel& level) {
        JsonObject& keys = level.goals[goal];
        // A goal without parts yet gives an empty list here. Writing numbers the parts by their
        // place, so a part can be added or taken out without care for the keys.
        std::vector<JsonObject> parts = NumberedEntries::Read(QZUtils::TryLoadDict(keys, GoalChoices::partsKey));
        change(parts);
        keys[GoalChoices::partsKey] = NumberedEntries::Write(parts);
    });
}

void LevelEditorScreen::ChangeNumberOfParts(size_t goal, int way) {
    const std::vector<const BlockTemplate*> kinds = GoalChoices::ListParts(editor->GetContent());
    ChangeParts(goal, [&](std::vector<JsonObject>& parts) {
        // New parts go through the kinds in turn: with four kinds, a sixth part is of kind 5 % 4 =
        // 1, the second one. The last remaining part cannot be stepped away; only removing the
        // goal does that.
        if (way > 0) parts.push_back(GoalChoices::MakePart(*kinds[parts.size() % kinds.size()]));
        if (way < 0 && parts.size() > 1) parts.pop_back();
    });
}

// One row for each piece that the goal asks for in order.
void LevelEditorScreen::AddParts(size_t goalIndex, std::vector<EditorRow::Item>& rows) {
    const GoalInfo& goal = editor->GetCheckedLevel().def->goals[goalIndex];
    const std::vector<const BlockTemplate*> kinds = GoalChoices::ListParts(editor->GetContent());
    // Only goals for pieces in order have entries here, so for others no row is added.
    for (size_t place = 0; place < goal.assembledPieces.size(); ++place) {
        const BlockTemplate* part = goal.assembledPieces[place].blockTemplate;
        const auto step = [this, goalIndex, place, part, kinds](int way) {
            // The size is added because size_t has no negative numbers: with four kinds a step
            // back from the first gives 0 + 4 - 1 = 3, the last one, where 0 - 1 would wrap to a
            // huge number.
            const size_t kind = std::ranges::find(kinds, part) - kinds.begin() + kinds.size() + way;
            ChangeParts(goalIndex, [&](std::vector<JsonObject>& parts) {
                // Puts a whole new entry in place of the old one, so other keys that the old part
                // had are not kept.
                parts[place] = GoalChoices::MakePart(*kinds[kind % kinds.size()]);
            });
        };
        rows.push_back({.picture = GoalPictures::Get(*part),
                        .name = fmt::format("Number {}", place + 1),
                        .value = GetEditorTitle(*part),
                        .step = step});
    }
}

void LevelEditorScreen::AddGoal(const JsonObject& keys) {
    // ShowPage would put rows for a selection above the goals, and the number of the row that is
    // scrolled to counts goal rows only.
    selected = {};
    editor->Change([&](EditedLevel& level) {
        level.goals.push_back(keys);
        level.common["useGoals"] = true;
        return true;
    });
    // Of what keeps coming, nobody can clear all.
    const CheckedLevel& checked = editor->GetCheckedLevel();
    // Read after the change, as only the newly checked level knows the goal and its fault. It is a
    // copy, because the next change may replace that level.
    const GoalInfo goal = checked.def->goals.back();
    // Only a goal for "all" is turned into a number. A numbered goal with a fault stays as it is,
    // and its row shows the hint.
    if (checked.goalFaults.back() && goal.GetTargetCount() < 0) {
        editor->Change([&](EditedLevel& level) {
            level.goals.back()[GoalChoices::GetCountKey(goal.goalType)] = GoalChoices::usualCount;
            return true;
        });
    }
    // Ends the stroke once for both changes, so that adding the goal and correcting its number
    // belong together.
    editor->EndStroke();
}

void LevelEditorScreen::AddGoals() {
    const CheckedLevel& checked = editor->GetCheckedLevel();
    const BoardContent& content = editor->GetContent();
    std::vector<RowItem> rows;
    for (size_t goal = 0; goal < checked.def->goals.size(); ++goal) {
        rows.push_back(MakeGoalRow(goal));
        // The parts follow directly below the row of their goal.
        AddParts(goal, rows);
    }
    // A new goal is added at the end, so its row will have this number.
    const int newRow = static_cast<int>(rows.size());
    AddRows("", std::move(rows));

    std::vector<PaletteItem> tiles;
    for (const JsonObject& keys : GoalChoices::List(*checked.def)) {
        // The offered keys are read in as a goal first, so that picture and title are made in the
        // same way as for the goals of the level.
        const GoalInfo goal = GoalChoices::Read(keys, content);
        tiles.push_back({GoalPictures::Get(goal, content), GetEditorTitle(goal, content), false, [this, keys, newRow] {
                             AddGoal(keys);
                             list->ScrollTo(newRow);
                         }});
    }
    list->Add<EditorBrushTile>(std::move(tiles), &EditorBrushTile::Show,
                               {.title = "Add a goal", .columns = tilesInALine, .tile = "level_editor_brush"});
}

// The level itself, and its file.

EditorRow::Item LevelEditorScreen::MakeTextRow(std::string name, std::string key) {
    // What the level holds may be a key for a translated text. The row and the prompt show the
    // text that it stands for.
    const std::string text = QelLocalization::Get(QZUtils::LoadString(editor->GetLevel().common, key, ""));
    return {.name = name, .note = text, .change = [this, name, key, text] {
                const auto write = [this, key, text](int answer) {
                    // The prompt is asked for its text once it has been answered; answer 0 is the
                    // first button, "OK".
                    const std::string written = TempPopup::Instance()->GetInputString();
                    // A text that stays as it was keeps its key, and so its translations.
                    if (answer == 0 && written != text) Edit([&](EditedLevel& level) { level.common[key] = written; });
                };
                TempPopup::Instance()->ShowPopup(name, {"OK", "Cancel"}, {this, write}, DeveloperPrompt::Input{text});
            }};
}

std::function<void()> LevelEditorScreen::AskForNumber(std::string name, int present, std::function<void(int)> set) {
    // Opens nothing yet: the returned function does so when the value is tapped.
    return [this, name, present, set] {
        const auto read = [set](int answer) {
            const auto number = QZUtils::TryParseInvariant<int>(TempPopup::Instance()->GetInputString());
            // Empty input, text that is no number, zero and negative numbers change nothing. "All"
            // and "any" can therefore not be typed in.
            if (answer == 0 && number && *number > 0) set(*number);
        };
        // A present value of -1 leaves the field empty instead of showing the number. Six
        // characters keep the input at 999999 or below, well inside an int.
        TempPopup::Instance()->ShowPopup(
            name, {"OK", "Cancel"}, {this, read},
            DeveloperPrompt::Input{.defaultText = present > 0 ? std::to_string(present) : "",
                                   .contentType = InputField::ContentType::IntegerNumber,
                                   .characterLimit = 6});
    };
}

void LevelEditorScreen::AddLevelRows() {
    const EditedLevel& level = editor->GetLevel();
    const int width = level.GetWidth();
    const int height = level.GetHeight();
    const int moves = editor->GetCheckedLevel().def->maxMoves;
    const auto makeFlagRow = [&](std::string name, std::string key, JsonValue off, JsonValue on,
                                 std::array<std::string, 2> names) {
        // A missing key and any value other than `on` count as off, so the first tap then writes
        // `on`.
        const JsonValue* value = level.common.if_contains(key);
        const bool isOn = value && *value == on;
        return RowItem{.name = std::move(name), .value = names[isOn], .tapValue = [this, key, isOn, off, on] {
                           Edit([&](EditedLevel& edited) { edited.common[key] = isOn ? off : on; });
                       }};
    };
    const auto makeSizeRow = [&](std::string name, int size, Int2 growth) {
        const auto step = [this, width, height, growth](int way) {
            // `growth` tells which side a step changes. On a board of 9 by 8 a step back with {0,
            // 1} asks for 9 by 7.
            Edit([&](EditedLevel& edited) {
                edited.Resize(width + way * growth.x, height + way * growth.y, editor->GetContent());
            });
        };
        return RowItem{.name = std::move(name), .value = std::to_string(size), .step = step};
    };
    const auto setMoves = [this](int number) {
        // Never goes below 1. From "any", which is negative, a step either way also ends at 1, and
        // steps do not lead back to "any".
        Edit([&](EditedLevel& edited) { edited.common["maxMoves"] = std::max(number, 1); });
    };
    AddRows("", {MakeTextRow("Name", "name"), MakeTextRow("Hint for the player", "hint"),
                 RowItem{.name = "Moves",
                         .value = moves < 0 ? "any" : std::to_string(moves),
                         .tapValue = AskForNumber("Moves", moves, setMoves),
                         .step = [setMoves, moves](int way) { setMoves(moves + way); }},
                 makeSizeRow("Columns", width, {1, 0}), makeSizeRow("Rows", height, {0, 1}),
                 makeFlagRow("The player", "gameMode", "Tap1ToMatch2", "Swap2ToMatch3", {"taps", "swaps"}),
                 makeFlagRow("Pieces slide sideways", "allowDiagonalDropping", false, true, {"no", "yes"})});
}

void LevelEditorScreen::AddFileTiles() {
    const auto chooseLevel = [this] {
        // Must be set before the page is built, since ShowPage goes by it.
        isChoosingLevel = true;
        ShowPage();
    };
    std::vector<PaletteItem> tiles{{nullptr, "New level", false, [this] { editor->NewLevel(); }},
                                   {nullptr, "Open level…", false, chooseLevel},
                                   {nullptr, "Save as…", false, [this] { editor->SaveLevelAs(); }}};
    list->Add<EditorBrushTile>(std::move(tiles), &EditorBrushTile::Show,
                               {.columns = filesInALine, .tile = "level_editor_file"});
}

void LevelEditorScreen::AddLevels() {
    std::vector<PaletteItem> tiles;
    for (const std::string& name : editor->ListLevels()) {
        // The hyphens are replaced for display only; loading uses the name as it is listed.
        tiles.push_back({nullptr, ReplaceAll(name, "-", " "), name == editor->GetName(), [this, name] {
                             // Cleared before ShowPage, which would otherwise build the list of
                             // levels once more.
                             isChoosingLevel = false;
                             ShowPage();
                             list->ScrollTo(0);
                             editor->LoadLevel(name);
                         }});
    }
    list->Add<EditorBrushTile>(std::move(tiles), &EditorBrushTile::Show,
                               {.columns = filesInALine, .tile = "level_editor_file"});
}
