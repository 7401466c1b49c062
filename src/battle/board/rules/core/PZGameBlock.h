#pragma once

#include <memory>
#include <string_view>

#include "battle/board/rules/core/BoardChange.h"
#include "battle/board/rules/level/BlockTemplate.h"
#include "battle/board/tables/BoxedValue.h"

class AbilityItem;
class BoardContent;
class DWGameBoard;
class GemModifierData;
class PZGame;

/// A modifier as it lies on a gem.
struct AppliedModifier {
    GemModifier kind = GemModifier::None;
    const GemModifierData* data = nullptr;
    BoxedValue param1;
    BoxedValue param2;
    /// A copy of the move that placed it, at the level that it had then. It is null when no move did.
    std::shared_ptr<const AbilityItem> move;
};

/// One piece on the board: a gem, an item or an obstacle. Every piece is a copy of its template's model, and boards
/// are copied for looking ahead, so a piece names other pieces by cell or serial, never by pointer. A piece that has
/// left the board stays readable until the next turn begins: a routine may keep it across waits and ask `IsInPlay`.
class PZGameBlock {
public:
    /// Hits left, or the strength of a gem's modifier. Call `ShowChange` after setting it.
    int counter = 1;
    /// Negative: it cannot be broken.
    int startingCounter = 1;
    bool canBeDropped = true;
    /// Its end is under way: line and area clears pass it by.
    bool isBeingDestroyed = false;
    /// The gem that takes its place when it is destroyed.
    GemType respawnGemType = GemType::None;
    int ownerPlayerIndex = -1;

    PZGameBlock() = default;
    PZGameBlock(const PZGameBlock&) = default;
    PZGameBlock& operator=(const PZGameBlock&) = default;
    virtual ~PZGameBlock() = default;

    const BlockTemplate& GetTemplate() const { return *blockTemplate; }
    BlockSerial GetSerial() const { return serial; }
    GemType GetGemType() const { return gemType; }
    ObstacleType GetObstacleType() const { return blockTemplate->obstacleType; }
    bool MatchesType(GemType type, ObstacleType obstacleType) const;
    /// Its top left cell; the last one once it has left the board.
    CellIndex GetCell() const { return cell; }
    CellSet GetCells() const { return blockTemplate->shape.MovedTo(cell); }
    bool IsOnBoard() const { return isOnBoard; }
    bool IsInPlay() const { return isOnBoard && !isBeingDestroyed; }
    bool IsInvincible() const { return counter < 0; }
    /// When it has landed or ended its glide, on the board's clock.
    double GetRestTime() const { return restTime; }
    bool IsInMotion() const;

    PZGame& GetGame() const { return *game; }
    DWGameBoard& GetBoard() const;

    /// Deals it one blow; true when that destroyed it. Others go through `PZGame::DestroyBlock`, which also sets off
    /// power gems.
    virtual bool DestroyBlock(const Hit& hit);
    virtual bool CanBeDestroyed(const Hit&) const { return true; }
    /// Its end was under way and does not come after all.
    virtual void CancelDestruction();
    void ChangeGemType(GemType type);

    virtual BoardLook GetLook() const;
    /// Records that its look is another now.
    void ShowChange();

    /// False, with nothing changed, when the modifier's row does not allow this gem. An owner of -1 keeps the owner.
    bool SetGemModifier(GemModifier kind, BoxedValue param1 = {}, BoxedValue param2 = {}, int owner = -1,
                        std::shared_ptr<const AbilityItem> move = {});
    bool CanReceiveGemModifier(GemModifier kind) const;
    /// Null without one.
    const std::shared_ptr<const AppliedModifier>& GetModifier() const { return modifier; }
    /// `None` unless it acts on that player.
    GemModifier GetGemModifier(int targetPlayerIndex) const;
    /// `None` when it belongs to the other player.
    GemModifier GetGemModifierForOwner(int owner) const;
    /// For the player whose turn it is.
    int GetMultiplier() const;

    // Being made, in this order.

    /// Once, on the template's model. All other templates can be found, but may not be read yet.
    virtual void ReadTemplate(const JsonObject& keys, const BoardContent& content);
    /// For a piece of the level file: its cell's keys without the "gridcell12" in front. May throw.
    virtual void Deserialize(const JsonObject& keys);
    /// For a piece from a spawner.
    virtual void ProcessSpawnParams(std::string_view) {}
    /// It has just been put on the board, and nobody has seen it yet.
    virtual void OnPlaced() {}

    // The turn. Plain gems are not told.

    virtual void OnBeginTurn() {}
    virtual void OnMatchMade() {}
    virtual void OnFell() {}
    /// A rotator has carried it a quarter turn clockwise.
    virtual void OnTurned() {}
    /// Called before the tallies and goals have counted `block`.
    virtual void OnAnyBlockDestroyed(const PZGameBlock& /*block*/, const Hit&) {}
    /// The turn count has not gone up yet.
    virtual void OnEndTurn() {}
    /// Asked of all pieces once the turn has been counted; those that agree then act in random order.
    virtual bool HasEndOfTurnEffect() const { return false; }
    /// False asks to be called again a little later.
    virtual bool ProcessEndOfTurnEffect() { return true; }

    /// How many such pieces or tiles it can bring forth; -1 without limit.
    virtual int GetSpawnCount(GemType, ObstacleType) const { return 0; }
    virtual int GetTileSpawnCount(std::string_view /*tileName*/) const { return 0; }

private:
    friend class BlockDropper;
    friend class BlockPool;
    friend class PZGameBoard;
    friend struct BlockTemplate;

    const BlockTemplate* blockTemplate = nullptr;
    PZGame* game = nullptr;
    std::shared_ptr<const AppliedModifier> modifier;
    BlockSerial serial = 0;
    GemType gemType = GemType::None;
    CellIndex cell = noCell;
    bool isOnBoard = false;
    bool isShown = false;
    int fallStartRow = 0;
    double fallStartTime = 0;
    double landingTime = 0;
    double restTime = 0;
};
