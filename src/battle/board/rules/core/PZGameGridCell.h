#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "battle/board/rules/core/Tile.h"

enum class GridCellType { Inside, Outside_Blocking, Outside_PassThrough };

/// One place of the board with its piece and its tile. Ask the cell, not the piece, what may happen there: the tile
/// has a say.
class PZGameGridCell {
public:
    /// Such as "C1" for column 2 of the top row.
    static std::string GetGridCellString(CellIndex cell);
    /// `noCell` for a text that names none.
    static CellIndex ParseGridCellString(std::string_view text);

    bool CanContainBlock() const { return type == GridCellType::Inside; }
    /// A large piece is in all the cells that it covers.
    PZGameBlock* GetBlock() const { return block; }
    /// Null unless it is intact.
    Tile* GetTile() const { return tile && !tile->IsDestroyed() ? tile.get() : nullptr; }
    /// The group whose top left cell this is.
    Tile* GetGroup() const { return group.get(); }

    bool CanBeMatched() const { return !Forbids(&TileTemplate::forbidsMatching); }
    bool AllowsBlockToMove() const { return !Forbids(&TileTemplate::forbidsMoving); }
    bool AllowsSpawnBlock() const { return !Forbids(&TileTemplate::forbidsSpawning); }
    /// Whether it has a piece that the blow may hurt.
    bool AllowDestroyBlock(const Hit& hit) const;
    bool AllowDestroyGridCell(DestroyType destroyType) const;
    bool WillBeDestroyedByAbility() const;

private:
    friend class PZGameBoard;

    bool Forbids(bool TileTemplate::*rule) const { return GetTile() && tile->GetTemplate().*rule; }

    PZGameBlock* block = nullptr;
    std::unique_ptr<Tile> tile;
    std::unique_ptr<Tile> group;
    GridCellType type = GridCellType::Outside_Blocking;
};
