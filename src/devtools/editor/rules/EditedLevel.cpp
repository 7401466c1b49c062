/*
 * Splits the flat keys of a level file by cell, goal and spawner, changes them and joins them
 * again. Pieces, tiles and ground are changed through `Take` and `Put`, which treat a cell's keys
 * as three parts, so that replacing a piece leaves the tile and the ground alone. A piece or tile
 * that is larger than one cell is stored at its home, the top left cell, alone; what covers some
 * other cell is found by trying the homes. The width in `common` decides which number a cell has
 * in the file.
 */
#include "devtools/editor/rules/EditedLevel.h"

#include <algorithm>
#include <charconv>

#include "battle/board/rules/level/BoardContent.h"
#include "battle/board/rules/level/LevelFileText.h"
#include "core/json/FieldReaders.h"
#include "devtools/editor/rules/CellDetails.h"
#include "engine/base/Log.h"

namespace {

using Part = EditedLevel::Part;

constexpr std::string_view blockKey = "_objectprefab";
constexpr std::string_view tileKey = "_prefab";
constexpr std::string_view tileFolder = "Prefabs_DW/Battle/GridCells/";

// Goes by the start of the key, so "_startingCounter" belongs to the tile but
// "_Block_startingCounter" to the piece. Keys that are not known here count as the piece's, and
// move or vanish with it.
Part FindPart(std::string_view key) {
    if (key == "_canContainBlock" || key == "_passThrough") return Part::Ground;
    for (const std::string_view ofTile :
         {"_prefab", "_startingCounter", "_maxCounter", "_destroyedByColoredGemsOnly", "_WallTile_", "_Rotator_"}) {
        if (key.starts_with(ofTile)) return Part::Tile;
    }
    return Part::Piece;
}

struct NumberedKey {
    int number = -1;
    std::string_view rest;
};

/// The number is -1 if `key` is not `prefix` and a number.
NumberedKey SplitKey(std::string_view key, std::string_view prefix) {
    NumberedKey split;
    if (!key.starts_with(prefix)) return split;
    const char* end = key.data() + key.size();
    // "gridcell12_prefab" gives 12 and "_prefab". If no number follows, as in "goalCount", or one
    // too large for an int, `from_chars` leaves the number at -1, and `Read` puts the key into
    // `common`.
    const char* rest = std::from_chars(key.data() + prefix.size(), end, split.number).ptr;
    split.rest = std::string_view(rest, end);
    return split;
}

// A missing size counts as the largest one, and others are brought into the allowed range.
int ReadSize(const JsonObject& keys, std::string_view key) {
    return std::clamp(QZUtils::LoadInt(keys, key, maxGridSize), minGridSize, maxGridSize);
}

/// A value that already reads so keeps its form.
void SetNumber(JsonObject& keys, std::string_view key, int value) {
    if (QZUtils::TryLoadNullableInt(keys, key) != value) keys[key] = value;
}

}  // namespace

std::string EditedLevel::GetPath(const BlockTemplate& block) {
    return "Prefabs_DW/Battle/Blocks/" + block.name;
}

// No cell has keys here, which `GetGround` takes for open ground.
EditedLevel EditedLevel::MakeNew() {
    return Read(R"({"name": "New level", "hint": "", "gridWidth": 7, "gridHeight": 8, "hiddenRowCount": 0, "topRow": 0,
                    "maxMoves": 25, "useGoals": true, "goalCount": 0})");
}

EditedLevel EditedLevel::Read(std::string_view text) {
    const JsonValue parsed = ParseJsonOrThrow(text);
    if (!parsed.is_object()) Throw("The level is no JSON object");
    const JsonObject& keys = parsed.get_object();

    EditedLevel level;
    // Needed before any cell can be placed, since cells are numbered row by row: with 7 columns,
    // "gridcell12" is column 5 in row 1.
    const int width = ReadSize(keys, "gridWidth");
    // Sized before the loop, as goals numbered at or above this count are dropped there.
    level.goals.resize(std::clamp(QZUtils::LoadInt(keys, "goalCount", 0), 0, 32));
    for (const auto& entry : keys) {
        if (const NumberedKey cell = SplitKey(entry.key(), "gridcell"); cell.number >= 0) {
            const CellIndex index = CellAt(cell.number % width, cell.number / width);
            if (index != noCell) level.cells[index][cell.rest] = entry.value();
        } else if (const NumberedKey goal = SplitKey(entry.key(), "goal"); goal.number >= 0) {
            // `substr(1)` skips the "_" between the number and the key's own name.
            if (goal.number < std::ssize(level.goals)) level.goals[goal.number][goal.rest.substr(1)] = entry.value();
        } else if (const NumberedKey spawner = SplitKey(entry.key(), "spawner"); spawner.number >= 0) {
            if (spawner.number < maxGridSize) level.spawners[spawner.number][spawner.rest.substr(1)] = entry.value();
        } else {
            level.common[entry.key()] = entry.value();
        }
    }
    return level;
}

std::string EditedLevel::Write() const {
    JsonObject keys = common;
    // The list of goals may have changed since `Read`, so its size replaces the old count.
    SetNumber(keys, "goalCount", static_cast<int>(goals.size()));
    const auto add = [&keys](std::string_view owner, int number, std::string_view separator, const JsonObject& own) {
        for (const auto& entry : own)
            keys[fmt::format("{}{}{}{}", owner, number, separator, std::string_view(entry.key()))] = entry.value();
    };
    for (int goal = 0; goal < std::ssize(goals); ++goal) add("goal", goal, "_", goals[goal]);
    // Numbered by the present width, so after a resize the same cell gets another number: column 5
    // in row 1 is 12 with 7 columns and 13 with 8. Cells and spawners outside the present size are
    // not written.
    for (const CellIndex cell : GetCells())
        add("gridcell", GetColumn(cell) + GetRow(cell) * GetWidth(), "", cells[cell]);
    for (int column = 0; column < GetWidth(); ++column) add("spawner", column, "_", spawners[column]);
    return WriteLevelFile(keys);
}

int EditedLevel::GetWidth() const {
    return ReadSize(common, "gridWidth");
}

int EditedLevel::GetHeight() const {
    return ReadSize(common, "gridHeight");
}

void EditedLevel::Resize(int width, int height, const BoardContent& content) {
    // Has to be read before the new width goes into `common`, where `GetWidth` looks.
    const int oldWidth = GetWidth();
    SetNumber(common, "gridWidth", std::clamp(width, minGridSize, maxGridSize));
    SetNumber(common, "gridHeight", std::clamp(height, minGridSize, maxGridSize));
    // Going from 7 columns to 9 copies spawner 6 into 7 and 8. When the board shrinks, the loop
    // does not run.
    for (int column = oldWidth; column < GetWidth(); ++column) spawners[column] = spawners[oldWidth - 1];
    const CellSet kept = GetCells();
    // Goes over all cells, not just the board's, so that a board that grows again gets empty cells
    // and not what had been cut off.
    for (CellIndex cell = 0; cell < cellIndexCount; ++cell) {
        if (!kept.Contains(cell)) cells[cell].clear();
    }
    // Large ones may stick out now.
    for (const CellIndex home : kept) {
        const BlockTemplate* block = FindBlock(home, content);
        const TileTemplate* tile = FindTile(home, content);
        if (block && !WillFit(*block, home)) Take(home, Part::Piece);
        if (tile && !WillFit(*tile, home)) Take(home, Part::Tile);
    }
}

// Both keys may be missing, which means open ground. `_passThrough` counts only where the cell
// cannot contain a block.
GridCellType EditedLevel::GetGround(CellIndex cell) const {
    int canContainBlock = 1;
    int passThrough = 0;
    QZUtils::TryLoadInt(canContainBlock, cells[cell], "_canContainBlock");
    QZUtils::TryLoadInt(passThrough, cells[cell], "_passThrough");
    if (canContainBlock != 0) return GridCellType::Inside;
    return passThrough != 0 ? GridCellType::Outside_PassThrough : GridCellType::Outside_Blocking;
}

// Looks at the cell's own keys alone, so it gives null for a cell that is merely covered by a
// larger piece from elsewhere. `FindHomeOfBlock` is for that.
const BlockTemplate* EditedLevel::FindBlock(CellIndex home, const BoardContent& content) const {
    return content.FindBlockTemplate(QZUtils::LoadString(cells[home], blockKey, ""));
}

const TileTemplate* EditedLevel::FindTile(CellIndex home, const BoardContent& content) const {
    return content.FindTileTemplate(QZUtils::LoadString(cells[home], tileKey, ""));
}

// Tries each cell of the board as a home and tests the piece's shape from there. If a file has
// pieces that overlap, the first home in the set's order wins.
CellIndex EditedLevel::FindHomeOfBlock(CellIndex cell, const BoardContent& content) const {
    return GetCells()
        .Where([&](CellIndex home) {
            const BlockTemplate* block = FindBlock(home, content);
            return block && block->shape.MovedTo(home).Contains(cell);
        })
        .GetFirst();
}

CellIndex EditedLevel::FindHomeOfTile(CellIndex cell, const BoardContent& content) const {
    // A tile of the cell's own goes before a large one that reaches below it from another home.
    if (FindTile(cell, content)) return cell;
    return GetCells()
        .Where([&](CellIndex home) {
            const TileTemplate* tile = FindTile(home, content);
            return tile && tile->shape.MovedTo(home).Contains(cell);
        })
        .GetFirst();
}

// A piece 2 wide fits on a board of 7 columns up to column 5, since 5 + 2 is 7.
bool EditedLevel::WillFit(const BoardTemplate& boardTemplate, CellIndex cell) const {
    return GetColumn(cell) + boardTemplate.width <= GetWidth() && GetRow(cell) + boardTemplate.height <= GetHeight();
}

bool EditedLevel::PaintGround(GridCellType type, CellIndex cell, const BoardContent& content) {
    if (GetGround(cell) == type) return false;
    // Closing a cell removes every piece that covers it, wherever its home is, but of the tiles
    // only the one at home here. Opening a cell removes neither, which `MakeRoom` and `PaintTile`
    // rely on.
    if (type != GridCellType::Inside) {
        ClearBlocks(CellSet::Of(cell), content);
        Take(cell, Part::Tile);
    }
    // The old ground keys go first. Open ground then needs none, as that is how missing keys read.
    Take(cell, Part::Ground);
    if (type == GridCellType::Outside_Blocking) Put(cell, {{"_canContainBlock", 0}});
    if (type == GridCellType::Outside_PassThrough) Put(cell, {{"_canContainBlock", 0}, {"_passThrough", 1}});
    return true;
}

bool EditedLevel::PaintBlock(const BlockTemplate& block, CellIndex cell, const BoardContent& content) {
    // Painting the same piece on its own home changes nothing, so the details set there survive a
    // second stroke.
    if (!WillFit(block, cell) || FindBlock(cell, content) == &block) return false;
    // Has to come before `Put`, because it would take away the new piece as well.
    MakeRoom(block, cell, content);
    Put(cell, {{blockKey, GetPath(block)}});
    Put(cell, CellDetails::MakeUsualKeys(block));
    return true;
}

bool EditedLevel::PaintTile(const TileTemplate& tile, CellIndex cell, const BoardContent& content) {
    if (!WillFit(tile, cell) || FindTile(cell, content) == &tile) return false;
    for (const CellIndex below : tile.shape.MovedTo(cell)) PaintGround(GridCellType::Inside, below, content);
    // Takes the old tile's counters and other settings along, which would otherwise be read as the
    // new tile's.
    Take(cell, Part::Tile);
    Put(cell, {{tileKey, std::string(tileFolder) + tile.name}});
    return true;
}

// The caller passes the same `mode` through a whole stroke. One that began on a piece takes only
// pieces and spares the tiles that come to light; one that began on a tile or closed ground passes
// over pieces.
bool EditedLevel::Erase(CellIndex cell, EraseMode& mode, const BoardContent& content) {
    if (const CellIndex home = FindHomeOfBlock(cell, content); home != noCell && mode != EraseMode::Tiles) {
        mode = EraseMode::Blocks;
        Take(home, Part::Piece);
        return true;
    }
    if (mode == EraseMode::Blocks) return false;
    if (const CellIndex home = FindHomeOfTile(cell, content); home != noCell) {
        mode = EraseMode::Tiles;
        Take(home, Part::Tile);
        return true;
    }
    if (!PaintGround(GridCellType::Inside, cell, content)) return false;
    mode = EraseMode::Tiles;
    return true;
}

// Only homes in `from` count, so a large piece moves when its top left cell is among them and
// stays otherwise.
bool EditedLevel::Move(CellSet from, Int2 offset, const BoardContent& content) {
    const auto hasBlock = [&](CellIndex cell) { return FindBlock(cell, content) != nullptr; };
    const auto hasTile = [&](CellIndex cell) { return FindTile(cell, content) != nullptr; };
    const bool movesBlocks = !from.Where(hasBlock).IsEmpty();
    const CellSet homes = movesBlocks ? from.Where(hasBlock) : from.Where(hasTile);
    if (homes.IsEmpty() || offset == Int2(0)) return false;

    // All changes go to a copy, so a piece that does not fit makes this return false with the
    // level untouched.
    EditedLevel moved = *this;
    std::vector<std::pair<CellIndex, JsonObject>> carried;
    // Everything is taken up before anything is put down. Otherwise a piece that moves one cell to
    // the right would wipe out its right neighbour before that had been picked up.
    for (const CellIndex home : homes) {
        const CellIndex to = OffsetCell(home, offset.x, offset.y);
        const BoardTemplate* kind = FindBlock(home, content);
        if (!movesBlocks) kind = FindTile(home, content);
        if (to == noCell || !WillFit(*kind, to)) return false;
        carried.emplace_back(to, moved.Take(home, movesBlocks ? Part::Piece : Part::Tile));
    }
    // Pieces that did not overlap before do not overlap after the same offset either, so
    // `MakeRoom` clears those that stayed behind and not the ones just put down.
    for (const auto& [to, keys] : carried) {
        if (movesBlocks) {
            moved.MakeRoom(*content.FindBlockTemplate(QZUtils::LoadString(keys, blockKey)), to, content);
        } else {
            moved.PaintGround(GridCellType::Inside, to, content);
            moved.Take(to, Part::Tile);
        }
        moved.Put(to, keys);
    }
    *this = std::move(moved);
    return true;
}

// Splits the cell's keys in two, leaves the other parts in the cell and returns the ones asked
// for. These are empty if the cell has none.
JsonObject EditedLevel::Take(CellIndex cell, Part part) {
    JsonObject taken;
    JsonObject kept;
    for (const auto& entry : cells[cell]) (FindPart(entry.key()) == part ? taken : kept)[entry.key()] = entry.value();
    cells[cell] = std::move(kept);
    return taken;
}

// A key that is there already gets the new value. The cell is then rebuilt part by part, so that a
// piece painted onto a tile still comes before the tile's keys in the file.
void EditedLevel::Put(CellIndex cell, const JsonObject& keys) {
    JsonObject all = std::move(cells[cell]);
    for (const auto& entry : keys) all[entry.key()] = entry.value();
    cells[cell].clear();
    for (const Part part : {Part::Ground, Part::Piece, Part::Tile}) {
        for (const auto& entry : all) {
            if (FindPart(entry.key()) == part) cells[cell][entry.key()] = entry.value();
        }
    }
}

void EditedLevel::ClearBlocks(CellSet covered, const BoardContent& content) {
    for (const CellIndex home : GetCells()) {
        const BlockTemplate* block = FindBlock(home, content);
        // One shared cell is enough to remove the whole piece, even if its home lies outside
        // `covered`.
        if (block && block->shape.MovedTo(home).Overlaps(covered)) Take(home, Part::Piece);
    }
}

void EditedLevel::MakeRoom(const BlockTemplate& block, CellIndex cell, const BoardContent& content) {
    const CellSet covered = block.shape.MovedTo(cell);
    ClearBlocks(covered, content);
    // Such a piece may stand on closed ground, which therefore stays as it is.
    if (block.canBePlacedInOutsideCell) return;
    for (const CellIndex below : covered) PaintGround(GridCellType::Inside, below, content);
}
