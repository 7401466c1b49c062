#pragma once

#include <memory>
#include <vector>

#include "battle/abilities/rules/MoveShows.h"
#include "battle/abilities/rules/ScriptTriggerType.h"
#include "engine/base/Completion.h"

class AbilityState;
class Fight;
class PZGameBlock;
class RunningMove;
struct AppliedModifier;

/// Runs the scripts of one fight, one at a time: those of moves, passives and consumables, and those that lie in
/// countdown and trap gems. Whatever it is asked, it tells `done` exactly once, when the board has settled. The board
/// may settle several times before that, and must not accept moves while `IsRunning`.
class MoveRunner {
public:
    explicit MoveRunner(Fight& fight);
    MoveRunner(const MoveRunner&) = delete;
    ~MoveRunner();

    /// Whether the move's script has no objection. Its meter and cooldown are not looked at.
    bool CanUse(PlayerState& owner, const AbilityState& ability) const;
    /// Runs the script of a move whose own damage, extra turn and automatic pin have been dealt with, and then the
    /// traps that it has sprung. The owner of a consumable is the wrestler in the ring.
    void Run(PlayerState& owner, const AbilityState& ability, Completion done);
    /// At the start of a turn: his side's charge gems charge, wild cards change, and countdowns run down and go off.
    void ProcessTurnStartGems(PlayerState& active, Completion done);
    /// Remembers the trap that this piece carried for the player whose turn it is.
    void OnBlockDestroyed(const PZGameBlock& block);
    /// Runs the traps that have been sprung since it was last asked.
    void SpringTraps(Completion done);
    /// Abandons what is running, without telling its `done`.
    void Stop();
    bool IsRunning() const { return running != nullptr; }

    /// Null unless a move waits for picks.
    const MoveSelection* GetSelection() const;
    /// These three act for a player, and tell whether they did anything. A selection may be confirmed unfinished.
    bool TogglePick(CellIndex cell);
    bool ClearPicks();
    bool ConfirmPicks();

private:
    /// A countdown or a trap whose script is due.
    struct GemTrigger {
        ScriptTriggerType type;
        int ownerPlayerIndex;
        std::shared_ptr<const AppliedModifier> modifier;
    };

    void Start(std::shared_ptr<RunningMove> move, Completion done);
    void ChargeFromGems(PlayerState& active);
    MoveSelection* GetPlayersSelection();

    Fight& fight;
    std::shared_ptr<RunningMove> running;
    std::vector<GemTrigger> dueTriggers;
};
