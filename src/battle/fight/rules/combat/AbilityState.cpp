#include "battle/fight/rules/combat/AbilityState.h"

#include <algorithm>

#include "battle/fight/rules/buffs/CombatantBuffs.h"

AbilityState::AbilityState(AbilityItem item, const CombatantBuffs& buffs) : Item(std::move(item)) {
    UpdateMaxFillAmount(buffs);
    Reset(buffs);
    if (Item.Cost1() < 1) CurrentCooldown = Item.CoolDown();
}

void AbilityState::UpdateMaxFillAmount(const CombatantBuffs& buffs) {
    // A move that buffs made free could be used until the fight is won, all in one turn.
    const int cost = Item.Cost1();
    MaxFillAmount = std::max(buffs.ApplyAbilityCostReduce(cost, Item.Form->CostType), std::min(cost, 1));
    FillAbilityMeter(0);
}

void AbilityState::Reset(const CombatantBuffs& buffs) {
    CostFilled = 0;
    if (!Item.isConsumable) FillAbilityMeter(buffs.GetExtraMP(Item.Form->CostType));
}

void AbilityState::FillAbilityMeter(int amount) {
    CostFilled = std::clamp(CostFilled + amount, 0, MaxFillAmount);
}

bool AbilityState::DecrementCooldown() {
    if (CurrentCooldown < 1) return false;
    --CurrentCooldown;
    return true;
}

bool AbilityState::CanBeUsed() const {
    return Item.isConsumable || (CurrentCooldown < 1 && CostFilled >= MaxFillAmount);
}

void AbilityState::Use() {
    if (!CanBeUsed()) return;
    FillAbilityMeter(-MaxFillAmount);
    CurrentCooldown = Item.CoolDown();
}
