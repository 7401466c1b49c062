#include "battle/fight/rules/buffs/CombatantBuffs.h"

#include <algorithm>
#include <cmath>

#include "battle/fight/rules/buffs/BuffMath.h"

using enum BuffEffectType;

namespace {

BuffFilter OfGems(bool secondly, GemType gem, GemModifier modifier) {
    return {.gem = gem, .modifier = modifier, .secondly = secondly};
}

}  // namespace

int CombatantBuffs::Apply(BuffEffectType effect, float value, const BuffFilter& filter) const {
    return GetWrestlerDamageBoostR15(effect, own, opposing, value, filter);
}

int CombatantBuffs::ApplyGemDamage(float damage, bool secondly, GemType gem, GemModifier modifier) const {
    return Apply(GemDamage, damage, OfGems(secondly, gem, modifier));
}

int CombatantBuffs::ApplyDamage(float damage, bool secondly, GemType gem, GemModifier modifier) const {
    return std::max(1, ApplyGemDamage(damage, secondly, gem, modifier));
}

int CombatantBuffs::ApplyMoveDamage(float damage, GemType moveColor, AbilityType moveType, bool secondly) const {
    return Apply(MoveEffectImprove, damage,
                 {.gem = moveColor, .moveColor = moveColor, .moveType = moveType, .secondly = secondly});
}

// However strong the defence, these four never turn into their opposite.
int CombatantBuffs::ApplyStealHealth(float amount, bool secondly) const {
    return std::max(0, Apply(MoveStealImprove, amount, {.secondly = secondly}));
}

int CombatantBuffs::ApplyHeal(float amount, bool secondly) const {
    return std::max(0, Apply(MoveHealImprove, amount, {.secondly = secondly}));
}

int CombatantBuffs::ApplyBleed(float damage, bool secondly) const {
    return std::max(0, Apply(MoveBleedImprove, damage, {.secondly = secondly}));
}

int CombatantBuffs::ApplySubmissionDamage(int damage) const {
    return std::max(0, Apply(MoveSubmissionDamage, damage));
}

int CombatantBuffs::ApplySubmissionTurn(int turns) const {
    return Apply(MoveSubmissionTurn, turns);
}

int CombatantBuffs::ApplyHealth(int health) const {
    return Apply(Health, health);
}

int CombatantBuffs::KeepHealthShare(int health, int fullHealth, int raisedFullHealth) {
    return static_cast<int>(std::ceil(1.0 * health * raisedFullHealth / std::max(fullHealth, 1)));
}

int CombatantBuffs::GetHealthRegen(int health, bool isInjured) const {
    return isInjured ? 0 : Apply(ChanceToRegainHealth, health) - health;
}

int CombatantBuffs::ApplyDestroyGemCount(int count, bool secondly, GemType gem, GemModifier modifier) const {
    return Apply(GemDestroy, count, OfGems(secondly, gem, modifier));
}

int CombatantBuffs::ApplyDestroyGemAreaCount(int size, bool secondly, GemType gem, GemModifier modifier) const {
    return Apply(GemDestroyArea, size, OfGems(secondly, gem, modifier));
}

int CombatantBuffs::ApplyDestroyGemLineCount(int count, bool secondly, GemType gem, GemModifier modifier) const {
    return Apply(GemDestroyLine, count, OfGems(secondly, gem, modifier));
}

int CombatantBuffs::ApplyModGemCount(int count, bool secondly, GemType gem, GemModifier modifier) const {
    return Apply(Generate, count, OfGems(secondly, gem, modifier));
}

int CombatantBuffs::ApplyModGemAreaCount(int size, bool secondly, GemType gem, GemModifier modifier) const {
    return Apply(GenerateArea, size, OfGems(secondly, gem, modifier));
}

int CombatantBuffs::ApplyModGemLineCount(int count, bool secondly, GemType gem, GemModifier modifier) const {
    return Apply(GenerateLine, count, OfGems(secondly, gem, modifier));
}

int CombatantBuffs::ApplyStealGem(float count, GemModifier modifier, bool secondly) const {
    return Apply(MoveStealGemImprove, count, {.modifier = modifier, .secondly = secondly});
}

int CombatantBuffs::ApplyGemModifierEffectBoost(int strength, bool secondly, GemModifier modifier) const {
    return Apply(GemEffectImprove, strength, {.modifier = modifier, .secondly = secondly});
}

int CombatantBuffs::ApplyDropRate(int baseRate, GemType gem) const {
    return Apply(Droprate, baseRate, {.gem = gem});
}

int CombatantBuffs::ApplyInitialDropRate(int baseRate, GemType gem) const {
    return Apply(StartDroprate, baseRate, {.gem = gem});
}

int CombatantBuffs::ApplyMoveChargeCount(int count, GemType gem) const {
    return Apply(Charge, count, {.gem = gem});
}

int CombatantBuffs::GetExtraMP(GemType moveColor) const {
    return Apply(StartCharge, 0, {.gem = moveColor});
}

int CombatantBuffs::ApplyAbilityCostReduce(int cost, GemType moveColor) const {
    return std::max(0, Apply(MoveCostReduce, cost, {.gem = moveColor}));
}

int CombatantBuffs::GetTagCounterReduce(int cooldown) const {
    return Apply(TagCounterReduce, cooldown) - cooldown;
}

int CombatantBuffs::GetPinMovementModifier(int notchCount) const {
    return Apply(PinBarModifier, notchCount) - notchCount;
}
