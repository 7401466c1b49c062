/*
 * Applies damage and healing to one combatant. The amount is first adjusted by the source's buffs
 * if asked, then health is clamped, and damage is booked for the team and the one who dealt it.
 * `ApplyDamage` adds a record for the stage when health has really changed.
 */
#include "battle/fight/rules/parts/FightHealth.h"

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/sparring/AIvsAILog.h"

int FightHealth::ApplyDamage(PlayerState& player, int damage, const DamageOptions& options) {
    const HealthChange change = ApplySilently(player, damage, options);
    if (change.after != change.before)
        fight.cues.Tell(&FightStage::ShowHealth, {change, options.cause, options.source, options.move});
    return change.before - change.after;
}

HealthChange FightHealth::ApplySilently(PlayerState& player, int damage, const DamageOptions& options) {
    const int before = player.HP;
    // Whoever is out stays out: neither healing nor more damage is booked for him.
    if (player.Eliminated()) return {&player, before, before, 0};

    const int amount = GetBoostAdjustedDamage(player, damage, options);
    // A fight card's opponent may begin with more than his full health, which no blow takes away at once.
    player.HP = std::clamp(before - amount, player.cantLose ? 1 : 0, std::max(player.MaxHP, before));
    // Healing reports what took effect: 30 on a health of 90 out of 100 gives an amount of -10.
    if (amount < 0) return {&player, before, player.HP, before - player.HP};

    // Damage counts in full, past the end of health: 50 against a health of 20 adds 50 here and to
    // the source's total, but only 20 to the log. The team's sum later sets how hard a pin is to
    // break.
    fight.state.teams.Get(player.Type).accumulatedDamage += amount;
    if (PlayerState& source = GetSource(player, options); source.Type != player.Type) {
        source.totalDamageDealt += amount;
        if (fight.log) fight.log->GetStats(source).totalDamageDealt += before - player.HP;
    }
    return {&player, before, player.HP, amount};
}

int FightHealth::GetBoostAdjustedDamage(const PlayerState& player, int damage, const DamageOptions& options) const {
    if (!options.isBoosted || damage == 0) return damage;
    const CombatantBuffs buffs = GetSource(player, options).GetBuffs();
    // The buffs see the size alone and the sign returns afterwards, so a boost also enlarges
    // healing.
    const int boosted = buffs.ApplyMoveDamage(static_cast<float>(std::abs(damage)), options.moveColor, options.moveType,
                                              options.secondly);
    // A debuff may take all of the damage away, but it never turns a blow into healing.
    return std::max(boosted, 0) * (damage < 0 ? -1 : 1);
}

PlayerState& FightHealth::GetSource(const PlayerState& player, const DamageOptions& options) const {
    return options.source ? *options.source : fight.GetActive(!player.Type);
}
