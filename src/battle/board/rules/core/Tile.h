#pragma once

#include "battle/board/rules/core/BoardChange.h"
#include "battle/board/rules/level/TileTemplate.h"

class BoardContent;
class DWGameBoard;
class PZGame;
class PZGameBlock;

/// What lies on a cell besides its piece: a bubble, a cage, a wall, or the turntable of a group of cells. While it is
/// intact it forbids what its template says; once destroyed it is as if it were not there. Like a piece it is a copy
/// of its template's model and keeps no pointers to others.
class Tile {
public:
    Weaknesses weaknesses;
    bool destroyedByColoredGemsOnly = true;
    bool destroyedByDestroyedBlock = false;
    int startingCounter = 0;
    /// Negative: no bound.
    int maxCounter = 0;

    Tile() = default;
    Tile(const Tile&) = default;
    virtual ~Tile() = default;

    const TileTemplate& GetTemplate() const { return *tileTemplate; }
    /// Of a group: its top left cell.
    CellIndex GetCell() const { return cell; }
    CellSet GetCells() const { return tileTemplate->shape.MovedTo(cell); }
    int GetCounter() const { return currCounter; }
    bool IsDestroyed() const { return isDestroyed; }
    /// When a tile that flies in has arrived, on the board's clock.
    double GetRestTime() const { return restTime; }

    PZGame& GetGame() const { return *game; }
    DWGameBoard& GetBoard() const;

    void ApplyDamage(int amount, const Hit& hit);
    /// Takes a blow that is aimed at its cell, and so shields the piece; false when it lets the blow through.
    bool TakeHit(const Hit& hit);
    bool AllowDestroyGridCell(DestroyType type) const;
    /// Whether it is worn down when `block` is destroyed on it.
    bool IsWornBy(const PZGameBlock& block) const;

    virtual BoardLook GetLook() const;

    /// Once, on the template's model.
    virtual void ReadTemplate(const JsonObject& keys, const BoardContent& content);
    /// For a tile of the level file: its cell's keys without the "gridcell12" in front. May throw.
    virtual void Deserialize(const JsonObject& keys);

    /// Its own piece was destroyed.
    virtual void OnBlockDestroyed(const PZGameBlock& block, const Hit& hit);
    virtual void OnAnyBlockDestroyed(const PZGameBlock&, const Hit&) {}
    virtual void OnEndTurn() {}
    /// Whether pieces of more than one cell may stand on its cells. Asked once, after `Deserialize`.
    virtual bool AllowsLargeBlocks() const { return true; }

private:
    friend class PZGameBoard;
    friend struct TileTemplate;

    void ResetCounter();

    const TileTemplate* tileTemplate = nullptr;
    PZGame* game = nullptr;
    CellIndex cell = noCell;
    int currCounter = 0;
    bool isDestroyed = false;
    double restTime = 0;
};

/// Serves the tile templates whose "class" is `name`.
#define TILE(name, Class) [[maybe_unused]] static const bool registered##name = TileTemplate::Register<Class>(#name)
