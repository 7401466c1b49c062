/*
 * Carries cleared gems and used moves through to their results. A haul is first collected for the
 * whole side (counters, extra turn, charge) and then becomes a struggle, nothing, or a row of
 * blows, depending on who is held. Health changes are applied silently, because the blow or move
 * record that follows carries them to the stage. Falls are dealt with between blows, so that the
 * next attacker finds a ring that is already in order.
 */
#include "battle/fight/rules/parts/FightAttacks.h"

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/FightRules.h"
#include "battle/fight/rules/sparring/AIvsAILog.h"
#include "battle/rules/tables/TriggerScriptData.h"

namespace {

MoveKind GetKind(const AbilityItem& item) {
    if (item.isPassive) return MoveKind::Passive;
    return item.isConsumable ? MoveKind::Consumable : MoveKind::Move;
}

}  // namespace

void FightAttacks::ProcessTap(PlayerType side, const GemHaul& haul) {
    TeamInfo& team = fight.state.teams.Get(side);
    // Each comparison adds 0 or 1. A largest match one short of the extra turn size counts in the
    // first, one of that size or more in the second, so a haul never counts in both.
    team.fourMatchCount += haul.largestMatch == FightRules::extraTurnMatchSize - 1;
    team.fiveMatchCount += haul.largestMatch >= FightRules::extraTurnMatchSize;
    fight.state.SetOutcomeTrigger(OutcomeTrigger::match);
    Collect(side, haul);
    ProcessAttack(team.GetActive(), haul, false);
}

void FightAttacks::ProcessMoveGems(PlayerState& owner, const GemHaul& haul) {
    if (haul.IsEmpty()) return;
    Collect(owner.Type, haul);
    // A move may have cost its owner his last health. His side still keeps the gems and their
    // charge, but he strikes no blow.
    if (!owner.Eliminated()) ProcessAttack(owner, haul, true);
}

void FightAttacks::Collect(PlayerType side, const GemHaul& haul) {
    TeamInfo& team = fight.state.teams.Get(side);
    const bool earnsExtraTurn = haul.largestMatch >= FightRules::extraTurnMatchSize;
    if (earnsExtraTurn) fight.GrantExtraTurn();
    team.gemCount += haul.gemCount;
    team.lootGemCount += haul.lootGemCount;
    if (fight.log) fight.log->OnHaul(team.GetActive(), haul);
    // The loot count is the user's total whichever side made the haul. It is read after the
    // addition above, so the user's own haul is already in it.
    fight.cues.Tell(&FightStage::ShowHaul,
                    {side, haul.gemsByColor, haul.gemCount, haul.comboCount, FightRules::GetComboMultiplier(haul),
                     earnsExtraTurn, fight.state.teams.Get(PlayerType::User).lootGemCount});
    fight.meters.FillFromGems(side, haul.chargeByColor);
}

void FightAttacks::ProcessAttack(PlayerState& leader, const GemHaul& haul, bool isAfterMove) {
    // For a pinned leader the damage of the gems goes into the kick-out. He heals nothing, and his
    // partners do not strike.
    if (leader.pinned) return fight.holds.Struggle(leader, FightRules::GetTotalGemDamage(leader, haul));
    // In any other hold, on either side, the gems give only what has been collected. This includes
    // a leader who is in a submission himself.
    if (fight.holds.GetHeld()) return;

    std::vector<PlayerState*> attackers{&leader};
    for (PlayerState& partner : fight.state.teams.Get(leader.Type).GetStanding()) {
        if (!isAfterMove && &partner != &leader) attackers.push_back(&partner);
    }
    // Those who cannot act or would do no damage are taken out before the loop, so that the last
    // entry can mark the end of the combination. A leader who is taken out here still receives his
    // healing below.
    std::erase_if(attackers, [&](const PlayerState* attacker) {
        return !attacker->CanAct() || FightRules::GetTotalGemDamage(*attacker, haul) < 1;
    });

    ApplyHealingGems(leader, haul);
    // Stolen health may have felled the opponent in the ring. His partner has to be in before the
    // first blow is aimed.
    CheckForEliminations();
    bool isFirst = true;
    for (PlayerState* attacker : attackers) {
        // A beaten side has nobody left to aim at, so the remaining attackers stay idle.
        if (fight.state.IsEitherSideBeaten()) return;
        if (attacker->Eliminated()) continue;
        // Each attacker aims anew, since the blow before his may have brought another opponent
        // into the ring.
        const auto [target, targetCause] = fight.targets.TakeAim(*attacker);
        BlowRecord blow = FightRules::CalculateDamage(*attacker, target, haul, fight.game.GetBoard());
        // The calculated amount goes in, and the change that really happened comes back in its
        // place, so the record shows true health values.
        blow.target = fight.health.ApplySilently(target, blow.target.amount, {.source = attacker});
        blow.targetCause = targetCause;
        blow.isAfterMove = isAfterMove;
        blow.isFirst = isFirst;
        // A fall ends the combination, and those who are left begin another.
        isFirst = blow.isLast = attacker == attackers.back() || blow.target.IsFatal();
        fight.cues.Tell(&FightStage::ShowBlow, blow);
        // This follows the record of the blow, so the stage is told of the hit before the fall.
        CheckForEliminations();
    }
}

void FightAttacks::ApplyHealingGems(PlayerState& player, const GemHaul& haul) {
    const DamageOptions options{.cause = HealthCause::GemModifier, .source = &player};
    // Only health that was really lost is handed over. With 30 to steal from an opponent who has
    // 20 left, 20 are stolen; with 10 healing the player then gets a damage of -30, which heals 30
    // up to his full health.
    const int stolen = fight.health.ApplyDamage(fight.GetActive(!player.Type), haul.stolenHealth, options);
    fight.health.ApplyDamage(player, -haul.healing - stolen, options);
}

void FightAttacks::BeginMove(PlayerState& owner, AbilityState& move, int consumableSlot) {
    const AbilityItem& item = move.Item;
    const AbilityData& row = *item.Form;
    fight.state.SetOutcomeTrigger(OutcomeTrigger::ability);
    // A consumable takes no charge from the meters.
    if (!item.isConsumable) fight.meters.Spend(owner, move);
    if (row.FreezePinMeter) fight.pinMeter.FreezeForAbilityUsage();
    if (fight.log) fight.log->OnMoveUsed(owner, move);

    const auto [target, targetCause] = fight.targets.TakeAim(owner);
    const DamageOptions options{.source = &owner,
                                .move = &move,
                                .isBoosted = true,
                                .secondly = row.triggerScriptData && row.triggerScriptData->SecondlyEffect,
                                .moveColor = row.CostType,
                                .moveType = item.Type()};
    // A negative damage would heal the target, so it counts as 0. The call is made even then,
    // because the record needs the target's health.
    const HealthChange hit = fight.health.ApplySilently(target, std::max(item.Damage(), 0), options);
    fight.cues.Tell(&FightStage::ShowMove, {.owner = &owner,
                                            .move = &move,
                                            .kind = GetKind(item),
                                            .consumableSlot = consumableSlot,
                                            .target = hit,
                                            .targetCause = targetCause,
                                            .isFinisher = move.IsFinisher(),
                                            .isSubmission = SharesFlag(item.Type(), AbilityType::Submission),
                                            .isOwnerHeld = owner.IsHeld(),
                                            .isByComputer = fight.state.IsCPU(owner.Type) && !item.isPassive});
    if (row.ExtraTurn) fight.GrantExtraTurn();
    // The hit comes first, so a target whose health it has used up is not pinned. His elimination
    // is left to `CheckForEliminations`.
    if (row.AutomaticPin) fight.holds.ForcePin(target);
}

void FightAttacks::CheckForEliminations(FallCause cause) {
    for (PlayerState* player : fight.state.teams.AllPlayers) {
        if (!player->Eliminated() || player->hasLeftFight) continue;
        // The given cause holds only for the side that is not on turn; the other side's fallen
        // count as knocked out. A submission outranks both, and has to be read here, before
        // `Eliminate` releases the hold and clears the flag.
        const FallCause ownCause = player->Type == fight.state.currentSide ? FallCause::Knockout : cause;
        Eliminate(*player, player->inSubmission ? FallCause::Submission : ownCause);
    }
}

void FightAttacks::Eliminate(PlayerState& player, FallCause cause) {
    // Kept for later, because the replacement at the end changes who is in the ring.
    const bool wasInRing = &player == &fight.GetActive(player.Type);
    if (wasInRing) fight.holds.OnFallen(player);
    player.HP = 0;
    fight.cues.Tell(&FightStage::ShowElimination, {&player, &fight.GetActive(!player.Type), cause, wasInRing,
                                                   fight.state.teams.Get(player.Type).IsBeaten()});
    fight.meters.Eliminate(player);
    // When a partner outside the ring falls, the pin meter, the damage to kick out of and the
    // wrestler in the ring stay as they are.
    if (!wasInRing) return;
    // What he has suffered is no longer anybody's to kick out of.
    fight.state.teams.Get(player.Type).accumulatedDamage = 0;
    fight.pinMeter.Center();
    fight.targets.ReplaceFallen(player.Type);
}
