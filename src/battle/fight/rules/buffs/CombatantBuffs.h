#pragma once

#include "battle/fight/rules/buffs/BuffData.h"

/// Passes one wrestler's battle values through his buffs and the debuffs of the wrestler who faces him. It only looks
/// into `BuffTables`: ask them for a new one each time. Without buffs, every query gives its value rounded up.
class CombatantBuffs {
public:
    CombatantBuffs() = default;
    CombatantBuffs(BuffSpan own, BuffSpan opposing) : own(own), opposing(opposing) {}

    int Apply(BuffEffectType effect, float value, const BuffFilter& filter = {}) const;

    // Damage and health.
    int ApplyGemDamage(float damage, bool secondly, GemType gem, GemModifier modifier) const;
    /// Like `ApplyGemDamage`, but at least 1.
    int ApplyDamage(float damage, bool secondly, GemType gem, GemModifier modifier) const;
    int ApplyMoveDamage(float damage, GemType moveColor, AbilityType moveType, bool secondly) const;
    int ApplyStealHealth(float amount, bool secondly) const;
    int ApplyHeal(float amount, bool secondly) const;
    int ApplyBleed(float damage, bool secondly) const;
    int ApplySubmissionDamage(int damage) const;
    int ApplySubmissionTurn(int turns) const;
    int ApplyHealth(int health) const;
    /// An opponent keeps his share of the full health, whatever raises that. So what he has left does not change by
    /// itself from one fight to the next.
    static int KeepHealthShare(int health, int fullHealth, int raisedFullHealth);
    /// The health that comes back after a match. Each buff rolls its chance, so ask once.
    int GetHealthRegen(int health, bool isInjured) const;

    // How many gems or lines a move acts on, and how large an area.
    int ApplyDestroyGemCount(int count, bool secondly, GemType gem, GemModifier modifier) const;
    int ApplyDestroyGemAreaCount(int size, bool secondly, GemType gem, GemModifier modifier) const;
    int ApplyDestroyGemLineCount(int count, bool secondly, GemType gem, GemModifier modifier) const;
    int ApplyModGemCount(int count, bool secondly, GemType gem, GemModifier modifier) const;
    int ApplyModGemAreaCount(int size, bool secondly, GemType gem, GemModifier modifier) const;
    int ApplyModGemLineCount(int count, bool secondly, GemType gem, GemModifier modifier) const;
    int ApplyStealGem(float count, GemModifier modifier, bool secondly) const;
    int ApplyGemModifierEffectBoost(int strength, bool secondly, GemModifier modifier) const;

    // The colours that drop.
    int ApplyDropRate(int baseRate, GemType gem) const;
    int ApplyInitialDropRate(int baseRate, GemType gem) const;

    // Meters.
    int ApplyMoveChargeCount(int count, GemType gem) const;
    /// The charge with which moves of this colour start.
    int GetExtraMP(GemType moveColor) const;
    /// Never below 0.
    int ApplyAbilityCostReduce(int cost, GemType moveColor) const;
    /// What to add to the cooldown of a tag.
    int GetTagCounterReduce(int cooldown) const;
    /// What to add to the notches by which the pin bar moves.
    int GetPinMovementModifier(int notchCount) const;

private:
    BuffSpan own;
    BuffSpan opposing;
};
