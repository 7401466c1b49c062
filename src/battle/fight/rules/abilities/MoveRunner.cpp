/*
 * Drives scripts as coroutines that start work on the board or the stage and then wait until both
 * are at rest. A move goes from Run through RunScript to RunPlan, which gets its cells by chance,
 * from the player or from the computer. Countdowns that run out and traps that are destroyed go
 * into one queue, and SpringTraps runs them later through the same RunScript. The selection and
 * its waiting flag link PickCells with the calls that change or confirm the player's picks.
 */
#include "battle/fight/rules/abilities/MoveRunner.h"

#include <algorithm>

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/abilities/computer/CellChoice.h"
#include "battle/fight/rules/abilities/scripts/AbilityTriggerScript.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"

namespace {

const AbilityTriggerScript* GetScript(const AbilityState& ability) {
    const TriggerScriptData* row = ability.Item.Form->triggerScriptData;
    return row ? row->script : nullptr;
}

/// A copy that keeps the level of this moment, and needs neither its wrestler nor the fight.
std::shared_ptr<const AbilityItem> Freeze(const AbilityItem& move) {
    const auto copy = std::make_shared<AbilityItem>(move);
    // The level is fixed now, since the copy loses the callback that could still change it.
    copy->storedLevel = move.AbilityLevel();
    copy->getAbilityLevelBonusCallback = nullptr;
    return copy;
}

/// The row that a countdown or a trap names in its second parameter, from the table of the move that placed it.
const TriggerScriptData* FindRowOf(const AppliedModifier& modifier) {
    // The parameter may hold another type than text, and then there is no pointer and no row.
    const std::string* id = std::get_if<std::string>(&modifier.param2);
    if (!modifier.move || !id || id->empty()) return nullptr;
    const auto* row = TriggerScriptLookup::GetTriggerScript(*id, modifier.move->isPassive, modifier.move->isConsumable);
    if (!row) Log::Error("A gem of {} names the script row \"{}\", which does not exist", modifier.move->Form->ID, *id);
    return row;
}

bool IsDefeated(const TeamInfo& team) {
    // This is also true of a team without players.
    return std::ranges::all_of(team.players, &PlayerState::Eliminated);
}

}  // namespace

bool MoveRunner::CanUse(PlayerState& owner, const AbilityState& ability) const {
    const AbilityTriggerScript* script = GetScript(ability);
    // A consumable whose operation is unknown here would be spent for nothing.
    if (!script) return !ability.Item.isConsumable || ability.Item.Damage() > 0;
    // A script was found, so the row that Of dereferences exists. A script without a test of its
    // own can be used.
    return !script->canUse || script->canUse(ScriptCall::Of(fight, owner, ability));
}

Routine MoveRunner::Run(PlayerState* owner, const AbilityState* ability) {
    if (!GetScript(*ability)) co_return;
    const ScriptCall call = ScriptCall::Of(fight, *owner, *ability);
    co_await RunScript(call);
    // OnBlockDestroyed may have queued traps while the script ran. They wait until the move's own
    // script has finished.
    if (!dueTriggers.empty()) co_await SpringTraps();
}

Routine MoveRunner::RunScript(ScriptCall call) {
    // The call is taken by value, so it lives in this coroutine's frame, and the pointers to it
    // hold while the awaited routines run.
    const AbilityTriggerScript& script = *call.row.script;
    // A step that fails is logged and left out, so that the move still ends.
    const auto attempt = [&](auto step) { Guarded(nullptr, script.name, step); };

    std::optional<MoveStamps> stamps;
    // When this step throws, the stamps stay unset and the script goes on without a show.
    if (script.announce) attempt([&] { stamps = script.announce(call); });
    if (stamps) co_await ShowStamps(&call, &*stamps);
    if (script.act) attempt([&] { script.act(call); });
    // A script that has no plan, or whose plan fails, leaves this default, which has no candidates
    // and is skipped below.
    GemPlan plan;
    if (script.plan) attempt([&] { plan = script.plan(call); });
    if (!plan.targets.IsEmpty()) co_await RunPlan(&call, &plan);
    if (script.finish) attempt([&] { script.finish(call); });
}

Routine MoveRunner::RunPlan(const ScriptCall* call, GemPlan* plan) {
    // What the script's act has set going must end first, because picks are drawn from the board
    // as it stands.
    co_await Until([this] { return IsAtRest(); });
    std::vector<CellSet> picks;
    if (plan->targets.picker == GemTargets::Picker::Owner) {
        // Nobody is asked to pick gems for a move that has already floored the last opponent.
        if (IsDefeated(fight.state.teams.Get(!call->owner.Type))) co_return;
        co_await PickCells(call, plan);
        // Taking the selection out leaves none behind for the next move. A selection confirmed
        // early gives fewer picks, or none.
        picks = std::exchange(selection, std::nullopt)->cells.GetPicks();
    } else {
        picks = plan->targets.Draw(fight.game);
    }

    std::optional<MoveStamps> stamps = plan->effect.GetStamps(Join(picks));
    if (stamps) co_await ShowStamps(call, &*stamps);
    // A placed gem can go off long after this move, when the wrestler's buffs or the wrestler
    // himself may be gone. Its mark therefore carries a frozen copy, from which SpringTraps later
    // takes the level and the table.
    if (plan->effect.kind == GemEffect::Kind::Modify) plan->effect.mark.move = Freeze(call->move);
    plan->effect.Apply(fight.game, picks);
    // The script's finish step comes after this, and so sees the board with the effect done.
    co_await Until([this] { return IsAtRest(); });
}

Routine MoveRunner::PickCells(const ScriptCall* call, const GemPlan* plan) {
    const PlayerType side = call->owner.Type;
    selection = {&call->owner, &call->move, plan->targets.StartSelection(call->GetBoard())};
    isWaitingForPlayer = true;
    // The wait ends when ConfirmPicks clears the flag, or when the side is played by the computer.
    // For a computer's side that holds at once, and a player may also hand over halfway.
    co_await Until([this, side] { return !isWaitingForPlayer || fight.state.IsCPU(side); });
    // A flag that is already false means that the player has confirmed. If it is still true the
    // computer takes over, and clearing it stops further input from the player.
    if (!std::exchange(isWaitingForPlayer, false)) co_return;

    CellChoice choice(*call, *plan);
    const bool isShown = plan->effect.IsVisible();
    // The computer goes on from the picks that are already there. A pick that Toggle refuses ends
    // the loop, which would otherwise not be sure to end.
    while (!selection->cells.IsComplete() && selection->cells.Toggle(choice.Pick(selection->cells))) {
        // Picks for a mark that the player must not see are made without showing them.
        if (isShown) fight.cues.Tell(&FightStage::ShowComputerPick, *selection);
    }
}

Routine MoveRunner::ShowStamps(const ScriptCall* call, MoveStamps* stamps) {
    stamps->owner = &call->owner;
    stamps->move = &call->move;
    // The stamps are moved away, so the caller must not read them afterwards.
    fight.cues.Tell(&FightStage::ShowStamps, std::move(*stamps));
    co_await Until([this] { return IsAtRest(); });
}

bool MoveRunner::IsAtRest() const {
    // Both are needed: the stage may still be showing what the board has finished, and the board
    // may work with no cue pending.
    return fight.cues.IsIdle() && !fight.game.IsBusy();
}

// The player's picks.

const MoveSelection* MoveRunner::GetSelection() const {
    // Once the match is over the picks are closed even if a move still waits, and the three
    // methods below do nothing.
    return isWaitingForPlayer && !fight.state.isMatchOver ? &*selection : nullptr;
}

bool MoveRunner::TogglePick(CellIndex cell) {
    return GetSelection() && selection->cells.Toggle(cell);
}

bool MoveRunner::ClearPicks() {
    if (!GetSelection()) return false;
    // The answer is true even when there was nothing to clear.
    selection->cells.Clear();
    return true;
}

bool MoveRunner::ConfirmPicks() {
    if (!GetSelection()) return false;
    isWaitingForPlayer = false;
    return true;
}

// Gems that act by themselves.

Routine MoveRunner::ProcessTurnStartGems(PlayerState* active) {
    PZGameBoard& board = fight.game.GetBoard();
    if (board.GetModifiedGems(GemModifier::None).IsEmpty()) co_return;
    co_await Until([this] { return IsAtRest(); });
    // Charging and colour changes come before the countdown, because gems that run out are
    // destroyed and the board then moves.
    ChargeFromGems(*active);
    GemModifiers::ChangeRandomColorGems(board);
    const CellSet runOut = GemModifiers::CountDown(board, static_cast<int>(active->Type));
    if (runOut.IsEmpty()) co_return;

    for (const CellIndex cell : runOut) SetOffCountdown(*board.GetBlock(cell), static_cast<int>(active->Type));
    // The holes are filled once, after the last of these gems is gone, and the player keeps his
    // turn. The queued scripts follow when the board rests, together with traps that the falling
    // pieces set off.
    fight.game.SettleAndKeepTurn();
    co_await SpringTraps();
}

void MoveRunner::ChargeFromGems(PlayerState& active) {
    const PZGameBoard& board = fight.game.GetBoard();
    const CellSet gems = board.GetModifiedGems(GemModifier::Charge, static_cast<int>(active.Type));
    // A side whose active wrestler is held gets no charge from its gems this turn.
    if (gems.IsEmpty() || active.IsHeld()) return;
    std::array<int, gemColors.size()> charge{};
    // Gems without a colour have no slot in the totals, so they are left out.
    for (const CellIndex cell : (gems & board.GetColoredGems())) {
        const PZGameBlock& gem = *board.GetBlock(cell);
        // The boost is applied to each gem before adding. Two red gems with counters 2 and 3 give
        // the boosted 2 plus the boosted 3, in the slot for red.
        charge[GetGemSlot(gem.GetGemType())] +=
            active.GetBuffs().ApplyGemModifierEffectBoost(gem.counter, false, GemModifier::Charge);
    }
    fight.meters.FillFromGems(active.Type, charge);
}

void MoveRunner::SetOffCountdown(PZGameBlock& gem, int ownerPlayerIndex) {
    // The modifier is queued before it is cleared below, and the shared pointer keeps it for
    // SpringTraps.
    dueTriggers.push_back({ScriptTriggerType::Countdown, ownerPlayerIndex, gem.GetModifier()});
    gem.GetBoard().Record(BoardChange::Kind::PowerFired, gem).effect = PowerEffectType::ClearArea3x3;
    // The mark goes first, so that the destruction meets a plain gem and cannot set it off again.
    gem.SetGemModifier(GemModifier::None);
    fight.game.DestroyBlock(gem, {.type = DestroyType::Ability, .silent = true});
}

void MoveRunner::OnBlockDestroyed(const PZGameBlock& block) {
    const int playerIndex = block.GetBoard().currentPlayerIndex;
    if (block.GetGemModifier(playerIndex) != GemModifier::Trap) return;
    // A trap acts against the side whose turn it is, so its owner is the other one: with side 0 to
    // move, the owner is 1.
    dueTriggers.push_back({ScriptTriggerType::Trap, 1 - playerIndex, block.GetModifier()});
}

Routine MoveRunner::SpringTraps() {
    // A script that runs here may spring more traps. They join the end of the queue and are
    // handled by this same loop, in the order in which they were sprung.
    while (!dueTriggers.empty()) {
        co_await Until([this] { return IsAtRest(); });
        const GemTrigger trigger = std::move(dueTriggers.front());
        dueTriggers.pop_front();
        const TriggerScriptData* row = FindRowOf(*trigger.modifier);
        // The owner is whoever is in the ring for that side now, who need not be the wrestler who
        // placed the gem.
        PlayerState& owner = fight.GetActive(ToPlayerType(trigger.ownerPlayerIndex));
        // A trigger without a row, or one whose side is already beaten, is dropped.
        if (!row || IsDefeated(fight.state.teams.Get(owner.Type))) continue;

        // No ability is given, so the target is the opponent in the ring, the damage counts as a
        // gem's, and GetBuffs gives none. The move belongs to the trigger's modifier, which this
        // local keeps alive while the script runs.
        const ScriptCall call{fight, owner, *trigger.modifier->move, *row, trigger.type};
        call.ApplyDamage(call.GetTarget(), call.move.CalcDamage(*row));
        // A row without a script still deals the damage above.
        if (row->script) co_await RunScript(call);
    }
}
