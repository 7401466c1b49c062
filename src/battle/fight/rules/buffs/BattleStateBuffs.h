#pragma once

#include "battle/fight/rules/buffs/BuffData.h"

struct StatusLine;

/// What the damage to a pinned wrestler depends on.
struct PinnedState {
    bool pinned = false;
    int health = 0;
    int maxHealth = 0;
    /// In percent.
    float damageBonusWhilePinned = 0;
};

/// The multiplier that every pinned wrestler has, by how much health he has left.
float GetPinnedDamageUniversalMultiplier(const PinnedState& state);
/// The multiplier that moves have added.
float GetPinnedDamageBonusMultiplier(const PinnedState& state);

/// The pinned multipliers and the status effects in the form of buffs. They are for showing and change no value.
std::vector<BuffData> GetSpecialBattleStateBuffs(const PinnedState& state, std::span<const StatusLine> effects);
