#pragma once

#include <array>
#include <vector>

#include "battle/board/rules/core/PZGameGridCell.h"
#include "core/json/Json.h"
#include "engine/base/Math.h"

class BoardContent;
struct BlockTemplate;
struct BoardTemplate;
struct TileTemplate;

/// The keys of a level file, sorted by what they belong to, so that the level editor can change them. Keys that it does
/// not know stay as they are. Whether the result is a good level is for `LevelBoardDef` to say, which reads it again.
struct EditedLevel {
    /// What a cell's keys are about. The file names them in this order.
    enum class Part { Ground, Piece, Tile };
    /// What a stroke of the eraser takes away. `None` stands for whatever it meets first.
    enum class EraseMode { None, Blocks, Tiles };

    /// Everything that belongs to no cell, goal or spawner, and so the size too.
    JsonObject common;
    /// By `CellIndex`, without the "gridcell12" in front.
    std::array<JsonObject, cellIndexCount> cells;
    /// Without the "goal0_" in front.
    std::vector<JsonObject> goals;
    /// By column, without the "spawner0_" in front.
    std::array<JsonObject, maxGridSize> spawners;

    /// How level files name a piece.
    static std::string GetPath(const BlockTemplate& block);

    /// An empty board on which the usual colours fall.
    static EditedLevel MakeNew();
    /// Throws when the text is no JSON object.
    static EditedLevel Read(std::string_view text);
    std::string Write() const;

    int GetWidth() const;
    int GetHeight() const;
    CellSet GetCells() const { return CellSet::OfArea(0, 0, GetWidth(), GetHeight()); }
    /// Cuts off or adds columns at the right and rows at the bottom. New columns get what falls into the last one.
    void Resize(int width, int height, const BoardContent& content);

    GridCellType GetGround(CellIndex cell) const;
    /// Null for none.
    const BlockTemplate* FindBlock(CellIndex home, const BoardContent& content) const;
    const TileTemplate* FindTile(CellIndex home, const BoardContent& content) const;
    /// The top left cell of the piece that covers `cell`, or `noCell`.
    CellIndex FindHomeOfBlock(CellIndex cell, const BoardContent& content) const;
    /// The same for tiles, of which a large one may lie below others.
    CellIndex FindHomeOfTile(CellIndex cell, const BoardContent& content) const;

    /// Whether the board has room for such a piece or tile there, in place of what is there now.
    bool WillFit(const BoardTemplate& boardTemplate, CellIndex cell) const;

    // These change cells, and answer whether there was anything to change.

    bool PaintGround(GridCellType type, CellIndex cell, const BoardContent& content);
    /// Opens the ground below the piece if need be.
    bool PaintBlock(const BlockTemplate& block, CellIndex cell, const BoardContent& content);
    bool PaintTile(const TileTemplate& tile, CellIndex cell, const BoardContent& content);
    /// Takes the piece away, or else the tile, or else closed ground. `mode` becomes what it has taken.
    bool Erase(CellIndex cell, EraseMode& mode, const BoardContent& content);
    /// Moves the pieces in `from`, or if there are none, its tiles. All of them have to fit.
    bool Move(CellSet from, Int2 offset, const BoardContent& content);

private:
    JsonObject Take(CellIndex cell, Part part);
    void Put(CellIndex cell, const JsonObject& keys);
    void ClearBlocks(CellSet covered, const BoardContent& content);
    /// Clears the cells that the piece will cover, and opens the ground below it if need be.
    void MakeRoom(const BlockTemplate& block, CellIndex cell, const BoardContent& content);
};
