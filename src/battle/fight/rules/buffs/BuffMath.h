#pragma once

#include "battle/fight/rules/buffs/BuffData.h"

// How buffs combine: their percentages add up, their amounts are cut to whole numbers and added after the
// percentage, and the result is rounded up.

/// Whether a buff is about this kind of value at all; `BuffData::IsActive` then tests its limits.
bool IsBuffActive(const BuffData& buff, BuffEffectType effect);

/// The value after the attacker's buffs and the defender's debuffs. Nothing else in the two lists counts.
int GetWrestlerDamageBoostR15(BuffEffectType effect, BuffSpan attacker, BuffSpan defender, float value,
                              const BuffFilter& filter = {});

/// The value after the buffs of one list. Its debuffs count too, but for gem damage only.
int GetBoostEffectR15(BuffEffectType effect, BuffSpan buffs, float value, const BuffFilter& filter = {});

struct BoostPreview {
    /// The value after the buffs alone.
    int value = 0;
    /// For gem damage: the sum of the debuffs' fractions.
    float defense = 0;
};
BoostPreview GetBoostPreviewEffectR15(BuffEffectType effect, BuffSpan buffs, float value,
                                      const BuffFilter& filter = {});

/// Whether any buff or debuff of the list changes the damage of such gems.
bool IsBoostPreviewActiveLose(BuffSpan buffs, const BuffFilter& filter);
