#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/abilities/scripts/AbilityTriggerScript.h"
#include "core/json/EnumReaders.h"
#include "core/params/MiscParams.h"

// The scripts that act on wrestlers: damage, health, lasting effects, pins and holds.

namespace {

using Picker = GemTargets::Picker;

void DealDamage(const ScriptCall& call) {
    call.ApplyDamage(call.GetTarget(), call.Val(1));
}

void DamageSelf(const ScriptCall& call) {
    call.ApplyDamage(call.owner, call.Val(1));
}

void DoDamageToBoth(const ScriptCall& call) {
    call.ApplyDamage(call.GetTarget(), call.Val(1));
    call.ApplyDamage(call.owner, call.Val(2));
}

void DoDamageBasedOnGemCountOfMod(const ScriptCall& call) {
    const int count = call.GetBoard().GetModifiedGems(call.MinModifier(2), call.GetOwnerIndex()).GetCount();
    const int each = call.GetBuffs().ApplyGemDamage(call.Val(1), call.IsSecondly(), GemType::None, call.MinModifier(2));
    call.ApplyDamage(call.GetTarget(), count * each);
}

void DoDamageBasedOnGemCountOfColor(const ScriptCall& call) {
    const int count = call.GetBoard().GetBlockCount(call.GetBoard().FindBlocks(call.MinColor(2)), true);
    const int each =
        call.GetBuffs().ApplyGemDamage(call.Val(1), call.IsSecondly(), call.MinColor(2), GemModifier::None);
    call.ApplyDamage(call.GetTarget(), count * each);
}

void MultipliedDamageBasedOnModifiers(const ScriptCall& call) {
    const int64_t count = call.GetBoard().GetModifiedGems(call.MinModifier(1)).GetCount();
    const int stat = call.GetTarget().GetStatForGemType(call.MinColor(2));
    call.ApplyDamage(call.GetTarget(), static_cast<int>(stat * count * ToNumber(call.Max(2)) / 100));
}

void StealHealth(const ScriptCall& call) {
    const bool isMove = call.type == ScriptTriggerType::Ability;
    const int amount = isMove ? call.GetBuffs().ApplyStealHealth(call.Val(2), call.IsSecondly()) : call.Val(1);
    call.ApplyDamage(call.owner, -call.ApplyDamage(call.GetTarget(), amount));
}

// A healing move also strikes, but a consumable would be spent for nothing.
bool CanHeal(const ScriptCall& call) {
    return !call.move.isConsumable || call.owner.HP < call.owner.MaxHP;
}

void Heal(const ScriptCall& call) {
    call.ApplyDamage(call.owner, -call.GetBuffs().ApplyHeal(call.Val(1), call.IsSecondly()));
}

void ChanceToCauseBleed(const ScriptCall& call) {
    if (call.fight.GetRandom().GetRandomIndex(100) >= call.Val(1)) return;
    const int damage = call.GetBuffs().ApplyBleed(call.Val(2), call.IsSecondly());
    call.GetTarget().statusEffects.AddHealthEffect(-damage, call.Val(3));
}

void ChangeGemDamageByColor(const ScriptCall& call) {
    const int percent = call.Val(2);
    if (percent == 0) return;
    PlayerState& affected = percent > 0 ? call.owner : call.GetTarget();
    affected.statusEffects.AddDamageBoost(call.MinColor(1), percent, call.Val(3));
}

void SkipNumberOfTurns(const ScriptCall& call) {
    constexpr auto type = RecurringEffectInfo::Types::SkipNumberOfTurns;
    const int turns = call.Val(2);
    if (turns < 1) return;
    PlayerState& player = call.Min(1) == TriggerValue(AffectedPlayer::Owner) ? call.owner : call.GetTarget();
    if (StatusEffectInfo* running = player.statusEffects.FindRecurringEffect(type)) {
        running->turnsLeft += turns;
        return;
    }
    const auto doesTurnCount = [&player, &state = call.fight.state] {
        return !player.IsHeld() && !state.takingExtraTurn;
    };
    player.statusEffects.AddRecurringEffect({type, call.ability, doesTurnCount, true}, turns, false);
}

// Pins.

void GenericPin(const ScriptCall& call) {
    if (!call.GetTarget().IsHeld()) call.fight.holds.ForcePin(call.GetTarget());
}

std::optional<MoveStamps> StampPinMeter(const ScriptCall& call) {
    const int notches = call.Val(1) + call.owner.GetBuffs().GetPinMovementModifier(call.Val(1));
    return MoveStamps{.target = StampTarget::PinMeter, .amount = notches};
}

void MovePinBarByNotch(const ScriptCall& call) {
    call.fight.holds.MovePinMeter(call.owner, call.Val(1));
}

void StopPinBarMovement(const ScriptCall& call) {
    call.fight.pinMeter.AddFreezeCounter(call.Val(1));
}

std::optional<MoveStamps> StampPinCount(const ScriptCall& call) {
    return MoveStamps{.target = StampTarget::PinCount, .amount = call.Val(1)};
}

void IncreaseDamageWhilePinned(const ScriptCall& call) {
    call.fight.holds.IncreaseDamageWhilePinned(call.fight.GetActive(call.owner.Type), call.Val(1));
}

// Kick-outs.

void Kickout(const ScriptCall& call) {
    if (call.fight.holds.KickOut(call.owner)) call.fight.pinMeter.Center();
}

void KickoutAndGainHealth(const ScriptCall& call) {
    if (!call.owner.IsHeld()) return;
    Kickout(call);
    call.ApplyDamage(call.owner, -call.Val(1));
}

// After a hold it pushes the meter on from where it stood.
void KickoutAndMovePinBarByNotch(const ScriptCall& call) {
    if (call.fight.holds.KickOut(call.owner)) MovePinBarByNotch(call);
}

GemPlan RecolorRandomGems(const ScriptCall& call, int count, GemType from, GemType to) {
    const CellSet gems = call.GetBoard().GetColoredGems(from) - call.GetBoard().GetCellsOf(to);
    return {GemTargets::Gems(Picker::Chance, gems, count), GemEffect::Recolor(to)};
}

GemPlan PlanKickoutSwap(const ScriptCall& call) {
    const int count =
        call.owner.GetBuffs().ApplyModGemCount(call.Val(1), call.IsSecondly(), call.GetMoveColor(), GemModifier::None);
    return RecolorRandomGems(call, count, GemType::None, call.MinColor(2));
}

GemPlan PlanKickoutSwapByColor(const ScriptCall& call) {
    const int count = call.Boost(&CombatantBuffs::ApplyModGemCount, call.Val(1), call.GetMoveColor());
    return RecolorRandomGems(call, count, call.MinColor(2), call.MaxColor(2));
}

// Submission holds.

bool CanUseGenericSubmission(const ScriptCall& call) {
    const PZGameBoard& board = call.GetBoard();
    return !(board.GetColoredGems(call.MaxColor(3)) | board.GetModifiedGems(GemModifier::Submission)).IsEmpty();
}

bool CanStartSubmission(const ScriptCall& call) {
    return call.Val(2) > 0 && call.fight.holds.CanBeHeld(call.GetTarget());
}

GemPlan PlanSubmission(const ScriptCall& call) {
    if (!CanStartSubmission(call)) return {};
    const PZGameBoard& board = call.GetBoard();
    const CellSet gems = board.GetColoredGems(call.MaxColor(3)) - board.GetModifiedGems(GemModifier::Submission);
    const Picker picker = call.Min(4) == TriggerValue(GemSelectionType::Manual) ? Picker::Owner : Picker::Chance;
    const int turns = call.owner.GetBuffs().ApplySubmissionTurn(call.ValOr(5, 0));
    const GemMark mark{call.GetOwnerIndex(), GemModifier::Submission, turns};
    return {GemTargets::Gems(picker, gems, call.Val(2)), {GemEffect::Kind::Modify, mark, call.MinColor(3)}};
}

/// A row that names no modifier to be left behind, not even "None", takes that of the tuning values.
void SetReplacement(const ScriptCall& call, HoldState& hold) {
    if (std::holds_alternative<GemModifier>(call.Max(4)) || call.Max(4) == TriggerValue(GemType::None)) {
        hold.submissionReplaceGemModifier = call.MaxModifier(4);
        hold.submissionReplaceGemModifierParams = call.GetMarkParameters(6);
        return;
    }
    hold.submissionReplaceGemModifier =
        QZUtils::TryParseEnum<GemModifier>(MiscParams::GenericSubmissionDefaultReplacementGemModifier())
            .value_or(GemModifier::None);
    hold.submissionReplaceGemModifierParams = {
        ParseValData(MiscParams::GenericSubmissionDefaultReplacementGemModifierParam1()),
        ParseValData(MiscParams::GenericSubmissionDefaultReplacementGemModifierParam2())};
}

void StartSubmission(const ScriptCall& call) {
    if (!CanStartSubmission(call)) return;
    HoldState hold{.pinnedGemType = call.MinColor(3),
                   .submissionDamage = call.owner.GetBuffs().ApplySubmissionDamage(call.Val(1)),
                   .submissionReplacedGemType = call.MaxColor(3),
                   .submissionGemSelectionType = GetOr(call.Min(4), GemSelectionType::Random)};
    SetReplacement(call, hold);
    call.fight.holds.StartSubmission(call.GetTarget(), hold, call.ability);
}

constexpr AbilityTriggerScript combatScripts[] = {
    {.name = "DealDamage", .values = "nn", .act = DealDamage},
    {.name = "DamageSelf", .values = "nn", .act = DamageSelf},
    {.name = "DoDamageToBoth", .values = "nn nn", .act = DoDamageToBoth},
    {.name = "DoDamageBasedOnGemCountOfMod", .values = "nn m", .act = DoDamageBasedOnGemCountOfMod},
    {.name = "DoDamageBasedOnGemCountOfColor", .values = "nn c", .act = DoDamageBasedOnGemCountOfColor},
    {.name = "MultipliedDamageBasedOnModifiers", .values = "m cn", .act = MultipliedDamageBasedOnModifiers},
    {.name = "StealHealth", .values = "nn", .act = StealHealth},
    {.name = "Heal", .values = "nn", .canUse = CanHeal, .act = Heal},
    {.name = "ChanceToCauseBleed", .values = "nn nn nn", .act = ChanceToCauseBleed},
    {.name = "ChangeGemDamageByColor", .values = "c nn nn", .act = ChangeGemDamageByColor},
    {.name = "SkipNumberOfTurns", .values = "s nn", .act = SkipNumberOfTurns},
    {.name = "GenericPin", .act = GenericPin},
    {.name = "MovePinBarByNotch", .values = "nn", .announce = StampPinMeter, .act = MovePinBarByNotch},
    {.name = "StopPinBarMovement", .values = "nn", .act = StopPinBarMovement},
    {.name = "IncreaseDamageWhilePinned", .values = "nn", .announce = StampPinCount, .act = IncreaseDamageWhilePinned},
    {.name = "KickoutAndGainHealth", .values = "nn", .act = KickoutAndGainHealth},
    {.name = "KickoutAndMovePinBarByNotch",
     .values = "nn",
     .announce = StampPinMeter,
     .act = KickoutAndMovePinBarByNotch},
    {.name = "KickoutAndSwapRandomGems", .values = "nn c", .act = Kickout, .plan = PlanKickoutSwap},
    {.name = "KickoutAndSwapRandomGemsByColor", .values = "nn cc", .act = Kickout, .plan = PlanKickoutSwapByColor},
    {.name = "GenericSubmission",
     .values = "nn nn c",
     .canUse = CanUseGenericSubmission,
     .plan = PlanSubmission,
     .finish = StartSubmission},
};

}  // namespace

std::span<const AbilityTriggerScript> AbilityTriggerScript::GetCombatScripts() {
    return combatScripts;
}
