#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/abilities/scripts/AbilityTriggerScript.h"

// The scripts that change the meters and the levels of moves. Value 1 is the charge and value 2 the meters' colour.

namespace {

/// Visits those moves of a standing wrestler that have the colour of the script's meters.
void ForEachMeter(const ScriptCall& call, PlayerState& player, auto visit) {
    if (player.Eliminated()) return;
    for (std::optional<AbilityState>& move : player.AbilitySet) {
        if (move && move->Item.Form->CostType == call.MinColor(2)) visit(*move);
    }
}

void FillMeters(const ScriptCall& call, PlayerState& player, int amount) {
    ForEachMeter(call, player, [&](AbilityState& move) { call.fight.meters.FillAbilityMeter(player, move, amount); });
}

/// They go to the targets' meters that this amount would change. Without any there are none.
std::optional<MoveStamps> StampMeters(const ScriptCall& call, int amount, auto isTarget) {
    MoveStamps stamps{.target = StampTarget::Ability, .color = call.MinColor(2), .amount = amount};
    for (PlayerState* player : call.fight.state.teams.AllPlayers) {
        if (!isTarget(*player)) continue;
        ForEachMeter(call, *player, [&](const AbilityState& move) {
            const bool changes = amount > 0 ? move.CalcRemainingFillAmount() > 0 : move.CostFilled > 0;
            if (changes) stamps.meters.push_back({player->allPlayersIndex, move.Index});
        });
    }
    if (stamps.meters.empty()) return std::nullopt;
    return stamps;
}

// These two serve the user's consumables: they fill his team and drain the other, whoever runs them.

std::optional<MoveStamps> StampFill(const ScriptCall& call) {
    return StampMeters(call, call.Val(1), [](const PlayerState& player) { return player.Type == PlayerType::User; });
}

void FillAbility(const ScriptCall& call) {
    for (const auto& player : call.fight.state.teams.Get(PlayerType::User).players)
        FillMeters(call, *player, call.Val(1));
}

std::optional<MoveStamps> StampDeplete(const ScriptCall& call) {
    return StampMeters(call, -call.Val(1),
                       [](const PlayerState& player) { return player.Type == PlayerType::Opponent; });
}

void DepleteAbility(const ScriptCall& call) {
    for (const auto& player : call.fight.state.teams.Get(PlayerType::Opponent).players) {
        FillMeters(call, *player, -call.Val(1));
    }
}

std::optional<MoveStamps> StampSteal(const ScriptCall& call) {
    return StampMeters(call, -call.Val(1), [&](const PlayerState& player) { return &player == &call.GetTarget(); });
}

void StealMPByColor(const ScriptCall& call) {
    PlayerState& target = call.GetTarget();
    ForEachMeter(call, target, [&](AbilityState& robbed) {
        const int taken = -call.fight.meters.FillAbilityMeter(target, robbed, -call.Val(1));
        if (taken < 1) return;
        ForEachMeter(call, call.owner, [&](AbilityState& own) {
            call.fight.cues.Tell(&FightStage::ShowMeterFlight, {{target.allPlayersIndex, robbed.Index},
                                                                {call.owner.allPlayersIndex, own.Index},
                                                                call.MinColor(2),
                                                                taken});
            call.fight.meters.FillAbilityMeter(call.owner, own, taken);
        });
    });
}

void GenerateColorMP(const ScriptCall& call) {
    FillMeters(call, call.owner, call.Val(1));
}

/// Gives charge to the target, or with a negative amount spends the owner's. Tells whether any meter has changed.
bool PayWithCharge(const ScriptCall& call) {
    const int amount = call.Val(1);
    PlayerState& player = amount > 0 ? call.GetTarget() : call.owner;
    bool hasPaid = false;
    ForEachMeter(call, player, [&](AbilityState& move) {
        if (move.CostFilled + amount >= 0) hasPaid |= call.fight.meters.FillAbilityMeter(player, move, amount) != 0;
    });
    return hasPaid;
}

void ChangeMPByColorForDamageBoost(const ScriptCall& call) {
    if (PayWithCharge(call)) call.owner.statusEffects.AddDamageBoost(call.MaxColor(2), call.Val(3), call.Val(4));
}

void ChangeMPByColorForHeal(const ScriptCall& call) {
    if (PayWithCharge(call)) call.owner.statusEffects.AddHealthEffect(call.Val(3), call.Val(4));
}

void IncreaseOwnAbilityLevel(const ScriptCall& call) {
    call.fight.GetActive(call.owner.Type).IncreaseAbilityLevel(call.MinColor(1), call.Val(2));
}

void DecreaseTheirAbilityLevel(const ScriptCall& call) {
    call.fight.GetActive(!call.owner.Type).IncreaseAbilityLevel(call.MinColor(1), -call.Val(2));
}

constexpr AbilityTriggerScript meterScripts[] = {
    {.name = "FillAbility", .values = "nn c", .announce = StampFill, .act = FillAbility},
    {.name = "DepleteAbility", .values = "nn c", .announce = StampDeplete, .act = DepleteAbility},
    {.name = "StealMPByColor", .values = "nn c", .announce = StampSteal, .act = StealMPByColor},
    {.name = "GenerateColorMP", .values = "nn c", .act = GenerateColorMP},
    {.name = "ChangeMPByColorForDamageBoost", .values = "nn cc nn nn", .act = ChangeMPByColorForDamageBoost},
    {.name = "ChangeMPByColorForHeal", .values = "nn c nn nn", .act = ChangeMPByColorForHeal},
    {.name = "IncreaseOwnAbilityLevel", .values = "c nn", .act = IncreaseOwnAbilityLevel},
    {.name = "DecreaseTheirAbilityLevel", .values = "c nn", .act = DecreaseTheirAbilityLevel},
};

}  // namespace

std::span<const AbilityTriggerScript> AbilityTriggerScript::GetMeterScripts() {
    return meterScripts;
}
