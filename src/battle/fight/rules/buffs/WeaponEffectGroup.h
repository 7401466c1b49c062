#pragma once

#include "roster/rules/UnlockCondition.h"
#include "superstars/rules/moves/AbilityItem.h"

/// One effect of an owned weapon at the weapon's level: a passive, a buff, or neither.
struct WeaponEffectItem {
    std::optional<AbilityItem> Ability;
    std::optional<BuffData> buffEffect;
    /// The buff's kind, such as "Gem_Dmg_Perc".
    std::string buffEffectID;

    std::string GetDescription() const;
    /// The description at `newLevel` of the weapon, with the values that change in `color`.
    std::string GetPreviewDescription(const WeaponItem& weapon, int newLevel, std::string_view color) const;
};

/// One effect column of a weapon's row: the passive or the buff that it names, and when that is unlocked.
class WeaponEffectGroup {
public:
    const PassiveAbilityData* Ability = nullptr;
    /// Null when the id names a passive.
    const WeaponEffectData* Effect = nullptr;
    /// None when the effect is always active.
    std::optional<UnlockCondition> Unlock;

    /// An id that is neither a passive nor a weapon effect is reported against the weapon's row.
    WeaponEffectGroup(const LoadableData& weaponRow, std::string_view effectID, std::string_view unlock);

    /// The variant that a weapon's effect uses. A weapon with three effects has each variant once.
    static int GetVariantParameterIndex(const WeaponItem& weapon, int effectIndex);
    /// Makes this effect, the weapon's effect number `effectIndex`, at the weapon's present level.
    WeaponEffectItem UpdateWeaponEffect(const WeaponItem& weapon, int effectIndex) const;
};
