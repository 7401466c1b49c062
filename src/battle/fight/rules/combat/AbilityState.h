#pragma once

#include "superstars/rules/moves/AbilityItem.h"

class CombatantBuffs;

/// One move, passive or consumable during a fight: its meter and its cooldown. It has its own copy of the item, so
/// nothing that a fight does reaches the roster.
class AbilityState {
public:
    AbilityItem Item;
    /// Its slot among its owner's moves.
    int Index = 0;
    /// The rank of the item's `AbilityPriority` among the owner's moves, from 1 for the lowest.
    int AbilityPriorityOrdinal = 1;
    /// In turns. A move without a cost begins with it running.
    int CurrentCooldown = 0;
    int CostFilled = 0;
    int MaxFillAmount = 0;

    AbilityState(AbilityItem item, const CombatantBuffs& buffs);

    void UpdateMaxFillAmount(const CombatantBuffs& buffs);
    /// Sets the meter to the charge with which the buffs let it start.
    void Reset(const CombatantBuffs& buffs);
    /// A negative amount drains it.
    void FillAbilityMeter(int amount);
    int CalcRemainingFillAmount() const { return MaxFillAmount - CostFilled; }
    /// Tells whether the cooldown was running.
    bool DecrementCooldown();

    bool CanBeUsed() const;
    /// It does nothing unless the move can be used.
    void Use();
    bool IsFinisher() const { return Item.Form->AutomaticPin; }
    bool IsDefensive() const { return Item.Form->Defensive; }
};
