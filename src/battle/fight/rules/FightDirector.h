#pragma once

#include <memory>

#include "battle/fight/rules/records/TurnRecords.h"
#include "core/util/NamedEnum.h"
#include "superstars/rules/IWrestlerOwner.h"

class AbilityItem;
class AbilityState;
class AIvsAILog;
class CellSelection;
class ConsumableData;
class FightBuffs;
class FightStage;
class FightState;
class FightTurns;
class PinMeter;
class PZGame;
class PZGameBlock;
struct Fight;
struct FightSetup;
struct Usefulness;
struct WaveEvents;

// Why a command is refused. `None` says that it was carried out.
NAMED_ENUM(FightRefusal, None,
           NotNow,       // the fight does not wait for this
           NoSuchThing,  // the slot is empty, or the cell is in no group
           NotCharged, CoolingDown,
           Held,      // only a defensive move helps in a pin or a hold, and nobody enters or leaves the ring
           NotHeld,   // a defensive move needs a pin or a hold
           Stunned,   // the wrestler skips this turn
           NoEffect,  // the move or the consumable would find nothing to act on
           NoneLeft,  // the consumable is used up
           Eliminated, AlreadyInRing,
           Protected);  // he is hidden by stealth, or a partner taunts

/// One fight from the first wave to its end, without a scene. It tells a `FightStage` what happens and takes the
/// player's commands; docs/fights.md has the rules. The same seed and the same commands give the same fight.
///
/// A command never calls the stage: what it sets off happens in the next `Update`, so it may be given from anywhere.
class FightDirector final : public std::enable_shared_from_this<FightDirector> {
public:
    /// Throws when a side is empty or the board cannot be built.
    explicit FightDirector(FightSetup setup);
    FightDirector(const FightDirector&) = delete;
    ~FightDirector();

    // Time.

    /// Begins the fight. Null plays it unseen. The stage must not be destroyed before the last `Update`.
    void Start(FightStage* stage = nullptr);
    /// Goes on as far as the board and the stage allow. Call it every frame; the board's view advances the board.
    void Update();
    /// For a fight without a view: advances the board too, until the fight is over or waits for somebody.
    void RunToEnd();
    /// The stage has shown the end.
    bool IsOver() const;

    // What the fight is like now, which may be ahead of the show.

    /// Both teams with their `PlayerState`s and consumables, the outcome, and the revivals.
    const FightState& GetState() const;
    const PlayerState& GetActive(PlayerType side) const;
    /// Whose turn it is.
    PlayerType GetCurrentSide() const;
    FightPrompt GetPrompt() const;
    WaveRecord GetWave() const;
    const PinMeter& GetPinMeter() const;
    const FightBuffs& GetBuffs() const;
    /// The pins that a side has suffered, in all waves.
    int GetPinsSuffered(PlayerType side) const;
    /// A move that was ready when the player tapped instead, unless he has used one since. Null without one.
    const AbilityState* GetMissedMove() const;
    /// The turns until that side may tag again.
    int GetTagCooldown(PlayerType side) const;
    /// The partner whom the computer would send in; -1 without one.
    int GetBestTeammateIndex(PlayerType side) const;
    /// What clearing this gem adds to that wrestler's blow.
    int GetGemDamage(const PlayerState& player, const PZGameBlock& gem) const;
    Usefulness IsUsefulInBattle(const ConsumableData& consumable) const;
    /// Null unless the set-up has asked for it.
    const AIvsAILog* GetLog() const;

    PZGame& GetGame();
    /// The game for `BoardView::Show`. It keeps this director alive, so the director must be in a `shared_ptr`.
    std::shared_ptr<PZGame> ShareGame();
    /// The parts, for tests and tutorials that set a fight up. A stage does not touch them.
    Fight& GetFight();
    WaveEvents& GetWaveEvents();

    // In the player's turn. A finger may also tap the `PZGame` itself, which accepts input just then.

    FightRefusal Tap(CellIndex cell);
    /// Uses a move of the wrestler in the ring. Unless its row ends the turn, the player is asked again afterwards.
    FightRefusal UseMove(int slot);
    FightRefusal CanUseMove(int slot) const;
    /// Ask `CanUseConsumable`, then the server, then use it.
    FightRefusal UseConsumable(int slot);
    FightRefusal CanUseConsumable(int slot) const;
    /// Sends the partner at this place of the team into the ring. It keeps the turn, and starts the tag cooldown.
    FightRefusal Tag(int teamIndex);
    FightRefusal CanTag(int teamIndex) const;
    /// Calls the opponent at this place of his team into the ring, where all blows and moves go. It costs nothing.
    FightRefusal ChooseTarget(int teamIndex);
    FightRefusal CanChooseTarget(int teamIndex) const;

    // While a move waits for its cells. It has been paid for and has struck by then, so there is no way back.

    /// Null at any other time.
    const CellSelection* GetSelection() const;
    /// The move that asks for them; null like the selection.
    const AbilityItem* GetSelectingMove() const;
    FightRefusal ToggleCell(CellIndex cell);
    FightRefusal ClearSelection();
    /// It may lack cells.
    FightRefusal ConfirmSelection();

    // While the revival is offered.

    /// The server has been paid.
    FightRefusal Revive();
    FightRefusal DeclineRevival();

    // At any time before the end.

    /// The player's side loses, and the stage is told the end in place of all that it has not shown yet.
    FightRefusal GiveUp();
    /// Lets the computer play the user's side from its next decision on, or gives the side back to the player.
    void SetAIvsAI(bool isComputerPlaying);

    // For tutorials and stories.

    /// The computer's next tap goes to this cell, if it is in a group by then.
    void QueueForcedAIMove(CellIndex cell);
    /// A new wrestler joins the user's team. False for an unknown id, for one who is in it, and for a team of five.
    bool CharacterJoin(std::string_view wrestlerID);
    /// Only while the fight waits for the player's turn or for a wave's event, and never the last one standing.
    bool CharacterLeave(std::string_view wrestlerID);
    /// The user's line-up as it is now. A place may be empty.
    const std::vector<WrestlerPtr>& GetUsers() const;

private:
    std::unique_ptr<FightTurns> turns;
};

/// Lets the computer play both sides of a fight, unseen, and gives the finished fight.
std::unique_ptr<FightDirector> PlayByComputer(FightSetup setup);
