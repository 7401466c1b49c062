#pragma once

#include <span>
#include <vector>

#include "battle/board/rules/core/BlockPool.h"
#include "battle/board/rules/core/BoardRandom.h"
#include "battle/board/rules/core/BoardTallies.h"
#include "battle/board/rules/core/PZGameGridCell.h"

class BoardTimeline;
struct LevelBoardDef;

/// The state of a board: cells, pieces and tiles, the same again as sets of cells for searching, and the record of
/// what changed. It knows how to put, move and take pieces; when that happens is `PZGame`'s business.
class PZGameBoard {
public:
    struct Move {
        PZGameBlock* block;
        CellIndex to;
    };

    /// What all obstacles and tiles of one kind count together.
    struct SharedCounters {
        int jellyCount = 0;
        bool birdhousesDestroyed = false;
        /// The last gem that wore down a wall.
        BlockSerial usedByWall = 0;
    };

    BoardRandom random;
    BoardTallies tallies;
    SharedCounters shared;
    /// Whose turn it is: 0 the user, 1 the opponent.
    int currentPlayerIndex = 0;
    /// Unlike the turn count of the game, no power-up changes it.
    int endedTurnCount = 0;

    PZGameBoard(PZGame& game, const LevelBoardDef& level, BoardTimeline& timeline, uint64_t seed);
    PZGameBoard(const PZGameBoard&) = delete;

    const LevelBoardDef& GetLevel() const { return level; }
    const BoardContent& GetContent() const;
    double GetTime() const;

    // Cells. Hidden rows hold nothing and count as no cells.

    CellSet GetCells() const { return allCells; }
    /// Null for a place that this board does not have, `noCell` too.
    const PZGameGridCell* GetGridCell(CellIndex cell) const { return allCells.Contains(cell) ? &cells[cell] : nullptr; }
    PZGameBlock* GetBlock(CellIndex cell) const { return cell == noCell ? nullptr : cells[cell].block; }
    /// Null unless it is intact.
    Tile* GetTile(CellIndex cell) const { return cell == noCell ? nullptr : cells[cell].GetTile(); }

    /// The cells that can hold a piece.
    CellSet GetInsideCells() const { return inside; }
    CellSet GetPassThroughCells() const { return passThrough; }
    CellSet GetOccupiedCells() const { return occupied; }
    CellSet GetEmptyCells() const { return inside - occupied; }
    /// The cells that such a piece may cover, taken or not.
    CellSet GetRoomFor(const BlockTemplate& blockTemplate) const;
    /// The top left cells of the pieces of exactly this type.
    CellSet GetCellsOf(GemType gemType) const { return byGemSlot[GetGemSlot(gemType)]; }
    CellSet GetCellsOf(ObstacleType obstacleType) const;
    CellSet GetColoredGems() const { return coloredGems; }
    /// `None` stands for any colour.
    CellSet GetColoredGems(GemType color) const { return color == GemType::None ? coloredGems : GetCellsOf(color); }
    CellSet GetPowerGems() const { return powerGems; }
    /// The top left cells of all pieces.
    CellSet GetHomeCells() const { return homes; }
    /// The top left cells of obstacles and items.
    CellSet GetNonGems() const { return nonGems; }
    /// The cells with an intact tile, and those of them that forbid something.
    CellSet GetTiledCells() const { return tiled; }
    CellSet GetUnmatchableCells() const { return unmatchable; }
    CellSet GetImmovableCells() const { return immovable; }
    CellSet GetUnspawnableCells() const { return unspawnable; }
    CellSet GetShieldedCells() const { return shielded; }
    /// The top left cells of groups.
    CellSet GetGroupCells() const { return groups; }
    /// The gems that a modifier keeps the player whose turn it is from swapping or tapping.
    CellSet GetImmobileCells() const;
    /// The pieces that the player whose turn it is may trade with a neighbour.
    CellSet GetSwappableCells() const;
    /// Where a bubble may be laid: on plain gems and empty cells. It would take the place of a tile, which a goal may
    /// ask for.
    CellSet GetCellsForBubbles() const { return (GetEmptyCells() | coloredGems) - tiled; }
    /// The coloured gems that no tile holds, which a shuffle moves.
    CellSet GetShuffleableCells() const { return coloredGems - unmatchable - immovable - shielded; }
    /// Goes up whenever a piece or a tile comes, goes, moves or becomes another.
    unsigned GetRevision() const { return revision; }

    // Changing it. All of these are recorded.

    /// Puts a new piece in place of whatever it covers; with `from` it slides out of that cell. Null when the cells
    /// cannot hold it.
    PZGameBlock* SpawnBlock(const BlockTemplate& blockTemplate, CellIndex cell, CellIndex from = noCell);
    PZGameBlock* SpawnBlock(GemType gemType, CellIndex cell);
    /// The same for the piece that carries one of the level's spawn items.
    PZGameBlock* SpawnItem(const BlockTemplate& blockTemplate, int spawnItemIndex, CellIndex cell);
    /// Takes a piece away without a hit: nothing is told and nothing is counted.
    void RemoveBlock(PZGameBlock& block);
    /// Moves all at once. Each goes to a cell that is empty or that one of them leaves. Nothing falls meanwhile.
    void MoveBlocks(std::span<const Move> moves, BoardChange::Motion motion, float seconds);
    void SwapBlocks(CellIndex a, CellIndex b, BoardChange::Motion motion, float seconds);
    /// Lays a tile in place of the cell's own; with `from` it flies in from that cell.
    Tile& LayTile(const TileTemplate& tileTemplate, CellIndex cell, CellIndex from = noCell);

    /// Adds an entry that starts now and lasts `seconds`. Fill in the rest before anything else is recorded.
    BoardChange& Record(BoardChange::Kind kind, CellIndex from = noCell, float seconds = 0);
    BoardChange& Record(BoardChange::Kind kind, const PZGameBlock& block, float seconds = 0);
    /// An effect of an obstacle or a tile, such as "missile"; `name` is a literal.
    void RecordEffect(const char* name, BoardLook source, CellIndex from, CellIndex to, float seconds);
    /// When all that was recorded so far is over.
    double GetRestTime() const { return restTime; }

    // Finding. A name may be a pattern with "*" and "?".

    /// Null once it has left the board.
    PZGameBlock* FindBlock(BlockSerial serial) const;
    /// The top left cells of the pieces of that template.
    CellSet FindBlocks(std::string_view templateName) const;
    /// The top left cells of the obstacles of that kind, or of the pieces that match `gemType`.
    CellSet FindBlocks(GemType gemType, ObstacleType obstacleType = ObstacleType::None,
                       BlockColorMatchType matchType = BlockColorMatchType::MatchAll) const;
    /// How many of the pieces in these cells have hits left, or with `useMultipliers` what they count for.
    int GetBlockCount(CellSet where, bool useMultipliers = false) const;
    CellSet FindTiles(std::string_view tileName) const;
    /// `None` stands for any modifier, -1 for any owner.
    CellSet GetModifiedGems(GemModifier modifier, int ownerPlayerIndex = -1) const;
    /// How many pieces of that template have been made in this level.
    int GetSpawnCount(std::string_view templateName) const;
    /// When the last piece in these cells comes to rest.
    double GetRestTime(CellSet where) const;
    bool AreAnyBlocksInMotion(CellSet where) const;
    /// The cells whose piece such a blow may hurt, and those whose tile it wears down.
    CellSet GetDestroyableBlocks(DestroyType destroyType) const;
    CellSet GetDestroyableTiles(DestroyType destroyType) const;

protected:
    /// Sets up the level's cells, tiles and pieces, unseen. Throws when a key cannot be read.
    void Build();
    void CopyFrom(const PZGameBoard& original);

    PZGame& game;

private:
    friend class BlockDropper;
    friend class BoardFiller;
    friend class PZGame;
    friend class PZGameBlock;
    friend class Tile;

    PZGameBlock& CreateBlock(const BlockTemplate& blockTemplate);
    /// By its colour, not from a spawner's list: it may come with a multiplier. Null without such a template.
    PZGameBlock* CreateGem(GemType gemType);
    PZGameBlock* SpawnBlock(PZGameBlock& block, CellIndex cell, CellIndex from);
    /// Puts a new piece on the board, unseen.
    void AddBlock(PZGameBlock& block, CellIndex cell);
    void Retire(PZGameBlock& block);
    void Place(PZGameBlock& block, CellIndex cell);
    void Lift(PZGameBlock& block);
    void ToggleSets(const PZGameBlock& block, PZGameBlock* occupant);
    Tile& AddTile(const TileTemplate& tileTemplate, CellIndex cell);
    void RefreshTileSets(CellIndex cell);
    void BuildTile(const TileTemplate& tileTemplate, CellIndex cell, const JsonObject& keys);
    void BuildBlock(const BlockTemplate& blockTemplate, CellIndex cell, const JsonObject& keys);

    const LevelBoardDef& level;
    BoardTimeline& timeline;
    BlockPool pool;
    std::array<PZGameGridCell, cellIndexCount> cells;
    std::vector<BoardChange> record;
    BlockSerial lastSerial = 0;
    unsigned revision = 1;
    double restTime = 0;

    CellSet allCells, inside, passThrough, smallOnly;
    CellSet occupied, homes, coloredGems, powerGems, nonGems, modified;
    std::array<CellSet, gemSlotCount> byGemSlot;
    CellSet tiled, unmatchable, immovable, unspawnable, shielded, groups;
};
