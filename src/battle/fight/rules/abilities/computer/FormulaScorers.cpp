#include <algorithm>

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/FightRules.h"
#include "battle/fight/rules/abilities/ScriptCall.h"
#include "battle/fight/rules/abilities/computer/AbilityTriggerScriptPriorities.h"
#include "battle/fight/rules/abilities/computer/TrialBoard.h"

// The scorers that need only their script's values and a few counts of the fight.

using namespace AbilityTriggerScriptPriorities;

namespace {

constexpr int64_t bleedPriority = 40'000'000;

int64_t CountMarked(const ScriptCall& call, GemModifier modifier, int ownerIndex) {
    return call.GetBoard().GetModifiedGems(modifier, ownerIndex).GetCount();
}

int64_t CountGems(const ScriptCall& call, GemType color, bool useMultipliers) {
    return call.GetBoard().GetBlockCount(call.GetBoard().FindBlocks(color), useMultipliers);
}

// Damage and health.

int64_t DealDamage(const ScriptCall& call) {
    return call.Val(1);
}

int64_t DamageSelf(const ScriptCall&) {
    return -BASE_PRIORITY;
}

int64_t BasePlusAmount(const ScriptCall& call) {
    return BASE_PRIORITY + call.Val(1);
}

int64_t StealHealth(const ScriptCall& call) {
    return BASE_PRIORITY + call.Val(1) + call.Val(2);
}

int64_t DoDamageToBoth(const ScriptCall& call) {
    return call.Val(2) < call.owner.HP ? call.Val(1) - call.Val(2) : 0;
}

int64_t DoDamageBasedOnGemCountOfMod(const ScriptCall& call) {
    return CountMarked(call, call.MinModifier(2), call.GetOwnerIndex()) * call.Val(1);
}

int64_t DoDamageBasedOnGemCountOfColor(const ScriptCall& call) {
    return CountGems(call, call.MinColor(2), true) * call.Val(1);
}

int64_t MultipliedDamageBasedOnModifiers(const ScriptCall& call) {
    const int stat = call.GetTarget().GetStatForGemType(call.MinColor(2));
    return stat * CountMarked(call, call.MinModifier(1), -1) * ToNumber(call.Max(2)) / 100;
}

int64_t ChanceToCauseBleed(const ScriptCall& call) {
    return call.GetTarget().Eliminated() ? 0 : bleedPriority;
}

int64_t ChangeGemDamageByColor(const ScriptCall& call) {
    const int64_t count = CountGems(call, call.MinColor(1), true);
    const int damage = FightRules::GetGemDamage(call.owner, call.MinColor(1));
    return count < 1 ? 0 : BASE_PRIORITY + count * damage * call.Val(2) * call.Val(3) / 100;
}

// Marks, turns and shuffles.

int64_t ChangeModStrength(const ScriptCall& call) {
    const int amount = call.Val(2);
    int whose = -1;
    if (amount != 0) whose = amount > 0 ? call.GetOwnerIndex() : static_cast<int>(call.GetTarget().Type);
    const int64_t count = CountMarked(call, call.MinModifier(1), whose);
    return count < 1 ? 0 : BASE_PRIORITY + amount * count;
}

int64_t ChangeCountdown(const ScriptCall& call) {
    return CountMarked(call, GemModifier::Countdown, call.GetOwnerIndex()) < 1 ? 0 : BASE_PRIORITY;
}

// The computer does not go out of its way to take a player's turn from him.
int64_t SkipNumberOfTurns(const ScriptCall& call) {
    return call.GetTarget().Type == PlayerType::User ? 0 : std::max(call.Val(2), 0) * BASE_PRIORITY;
}

int64_t ForceTag(const ScriptCall& call) {
    return call.fight.state.teams.Get(!call.owner.Type).HasAvailableTeammate() ? BASE_PRIORITY : 0;
}

int64_t MoveRows(const ScriptCall& call) {
    return BASE_PRIORITY + call.Val(1) * call.fight.game.GetLevel().gridWidth;
}

int64_t MoveColumns(const ScriptCall& call) {
    return BASE_PRIORITY + call.Val(1) * call.fight.game.GetLevel().gridHeight;
}

int64_t ShuffleArea(const ScriptCall& call) {
    return BASE_PRIORITY + call.ValOr(1, 1) * call.ValOr(2, 1);
}

// Pins and holds.

/// The damage of the best tap that the owner has, or nothing without one.
std::optional<int> GetBestTapDamage(const ScriptCall& call) {
    const TrialBoard trial(call);
    const CellSet best = trial.FindBestMatch();
    return best.IsEmpty() ? std::nullopt : std::optional(trial.GetDamage(best));
}

int64_t StopPinBarMovement(const ScriptCall& call) {
    const PinMeter& meter = call.fight.pinMeter;
    const int64_t lead = 2 * meter.GetNotchesLeftToPin(call.GetTarget().Type) - meter.GetNotchCount();
    return BASE_PRIORITY + lead * call.Val(1) * 1000 / meter.GetNotchCount();
}

template <int64_t priority>
int64_t UnlessATapFloorsHim(const ScriptCall& call) {
    const int health = call.GetTarget().HP;
    return health > 0 && GetBestTapDamage(call) >= health ? 0 : priority;
}

/// A kick-out is urgent at the last count, unless a tap would do.
int64_t CalcPriorityForKickout(const ScriptCall& call, int64_t priority) {
    const std::optional<int> damage = GetBestTapDamage(call);
    const HoldState& hold = call.owner.hold;
    return damage && *damage < hold.pinnedGemCount && hold.pinnedCounter < 2 ? BASE_PRIORITY + priority : priority;
}

int64_t Kickout(const ScriptCall& call) {
    return CalcPriorityForKickout(call, call.Val(1));
}

int64_t KickoutAndSwap(const ScriptCall& call) {
    return CalcPriorityForKickout(call, CalcPriorityForChangeGemColor(call));
}

int64_t ReshuffleGemBoard(const ScriptCall& call) {
    const std::optional<int> damage = GetBestTapDamage(call);
    if (!damage || *damage >= call.GetTarget().HP) return 0;
    const bool isFree = !call.fight.pinMeter.IsPlayerPinned(call.GetTarget().Type);
    return isFree && CountMarked(call, GemModifier::None, call.GetOwnerIndex()) < 1 ? BASE_PRIORITY : 0;
}

// Meters.

/// The sum over a wrestler's moves of the script's colour.
int64_t SumMeters(const ScriptCall& call, const PlayerState& player, auto score) {
    int64_t sum = 0;
    for (const std::optional<AbilityState>& move : player.AbilitySet) {
        if (move && move->Item.Form->CostType == call.MinColor(2)) sum += score(*move);
    }
    return sum;
}

/// What this charge would add to the owner's meters, and a bonus for each other move that would then be ready.
int64_t ScoreFilling(const ScriptCall& call, int64_t amount) {
    return SumMeters(call, call.owner, [&](const AbilityState& move) {
        const int64_t room = move.CalcRemainingFillAmount();
        return std::min(amount, room) + (amount >= room && &move != call.ability ? BASE_PRIORITY : 0);
    });
}

int64_t StealMPByColor(const ScriptCall& call) {
    const auto getStolen = [&](const AbilityState& move) { return std::min(move.CostFilled, call.Val(1)); };
    return BASE_PRIORITY + ScoreFilling(call, SumMeters(call, call.GetTarget(), getStolen));
}

int64_t GenerateColorMP(const ScriptCall& call) {
    const int64_t filling = ScoreFilling(call, call.Val(1));
    return filling < 1 ? 0 : BASE_PRIORITY + filling;
}

/// `gain` is bought with charge. It counts one less for making a move of the target ready, or one's own unready.
int64_t ScoreTrade(const ScriptCall& call, int64_t gain) {
    const int amount = call.Val(1);
    const int64_t traded = SumMeters(call, amount > 0 ? call.GetTarget() : call.owner, [&](const AbilityState& move) {
        const int room = move.CalcRemainingFillAmount();
        if (amount > 0) return room < amount ? 0 : amount - (room == amount);
        return move.CostFilled < -amount ? 0 : -amount - (room == 0);
    });
    return traded < 1 ? 0 : BASE_PRIORITY + traded + gain;
}

int64_t ChangeMPByColorForDamageBoost(const ScriptCall& call) {
    const int64_t damage = FightRules::GetGemDamage(call.owner, call.MaxColor(2)) * (100 + call.Val(3)) / 100;
    return ScoreTrade(call, damage * call.Val(4) * (CountGems(call, call.MaxColor(2), false) + 1));
}

int64_t ChangeMPByColorForHeal(const ScriptCall& call) {
    return ScoreTrade(call, int64_t{call.Val(3)} * call.Val(4));
}

constexpr Scorer formulaScorers[] = {
    {"DealDamage", DealDamage},
    {"DamageSelf", DamageSelf},
    {"Heal", BasePlusAmount},
    {"StealHealth", StealHealth},
    {"DoDamageToBoth", DoDamageToBoth},
    {"DoDamageBasedOnGemCountOfMod", DoDamageBasedOnGemCountOfMod},
    {"DoDamageBasedOnGemCountOfColor", DoDamageBasedOnGemCountOfColor},
    {"MultipliedDamageBasedOnModifiers", MultipliedDamageBasedOnModifiers},
    {"ChanceToCauseBleed", ChanceToCauseBleed},
    {"ChangeGemDamageByColor", ChangeGemDamageByColor},

    {"ChangeModStrength", ChangeModStrength},
    {"DecreaseCountdown", ChangeCountdown},
    {"IncreaseCountdown", ChangeCountdown},
    {"SkipNumberOfTurns", SkipNumberOfTurns},
    {"ForceTag", ForceTag},
    {"RandomShuffleRow", MoveRows},
    {"ChooseShuffleRow", MoveRows},
    {"RandomSwapRow", MoveRows},
    {"ChooseSwapRow", MoveRows},
    {"RandomShuffleColumn", MoveColumns},
    {"ChooseShuffleColumn", MoveColumns},
    {"RandomSwapColumn", MoveColumns},
    {"ChooseSwapColumn", MoveColumns},
    {"ChooseAreaAndShuffle", ShuffleArea},
    {"ShuffleRandomArea", ShuffleArea},

    {"MovePinBarByNotch", BasePlusAmount},
    {"StopPinBarMovement", StopPinBarMovement},
    {"GenericPin", UnlessATapFloorsHim<PIN_PRIORITY>},
    {"GenericSubmission", UnlessATapFloorsHim<SUBMISSION_PRIORITY>},
    {"KickoutAndGainHealth", Kickout},
    {"KickoutAndMovePinBarByNotch", Kickout},
    {"KickoutAndSwapRandomGems", KickoutAndSwap},
    {"KickoutAndSwapRandomGemsByColor", KickoutAndSwap},
    {"ReshuffleGemBoard", ReshuffleGemBoard},

    {"StealMPByColor", StealMPByColor},
    {"GenerateColorMP", GenerateColorMP},
    {"ChangeMPByColorForDamageBoost", ChangeMPByColorForDamageBoost},
    {"ChangeMPByColorForHeal", ChangeMPByColorForHeal},
};

}  // namespace

std::span<const Scorer> AbilityTriggerScriptPriorities::GetFormulaScorers() {
    return formulaScorers;
}
