#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "battle/fight/rules/abilities/GemPlan.h"
#include "battle/fight/rules/abilities/ScriptCall.h"
#include "engine/base/Object.h"
#include "engine/routines/Routine.h"

class AbilityState;
class PZGameBlock;
struct AppliedModifier;
struct Fight;

/// Runs the scripts of one fight, one at a time: those of moves, passives and consumables, and those that lie in
/// countdown and trap gems. Its routines wait only for the stage, the board and the player's picks, and end with the
/// board at rest. The board may settle several times before that, and must not accept moves meanwhile.
class MoveRunner final : public Object {
public:
    explicit MoveRunner(Fight& fight) : fight(fight) {}

    /// Whether the move's script has no objection. Its meter and cooldown are not looked at.
    bool CanUse(PlayerState& owner, const AbilityState& ability) const;
    /// Runs the script of a move that has been paid for and has struck, and then the traps that this springs. The owner
    /// of a consumable is the wrestler in the ring.
    Routine Run(PlayerState* owner, const AbilityState* ability);
    /// At the start of a turn: his side's charge gems charge, wild cards change, and countdowns run down and go off.
    Routine ProcessTurnStartGems(PlayerState* active);
    /// Remembers the trap that this piece carried for the player whose turn it is.
    void OnBlockDestroyed(const PZGameBlock& block);
    /// Runs the traps that have been sprung, and the countdowns that have gone off, since it was last asked.
    Routine SpringTraps();

    /// Null unless a move waits for a player's picks.
    const MoveSelection* GetSelection() const;
    /// These three tell whether they did anything. A selection may be confirmed unfinished, or empty.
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

    Routine RunScript(ScriptCall call);
    Routine RunPlan(const ScriptCall* call, GemPlan* plan);
    Routine PickCells(const ScriptCall* call, const GemPlan* plan);
    Routine ShowStamps(const ScriptCall* call, MoveStamps* stamps);
    void ChargeFromGems(PlayerState& active);
    void SetOffCountdown(PZGameBlock& gem, int ownerPlayerIndex);
    bool IsAtRest() const;

    Fight& fight;
    /// It is set while the running move's cells are picked.
    std::optional<MoveSelection> selection;
    bool isWaitingForPlayer = false;
    std::deque<GemTrigger> dueTriggers;
};
