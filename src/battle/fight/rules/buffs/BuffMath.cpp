#include "battle/fight/rules/buffs/BuffMath.h"

#include <algorithm>
#include <cmath>

#include "core/json/TextValues.h"

namespace {

struct BuffSum {
    float percent = 0;
    float absolute = 0;
};

BuffSum Sum(BuffType type, BuffEffectType effect, BuffSpan buffs, const BuffFilter& filter) {
    BuffSum sum;
    for (const BuffData& buff : buffs) {
        if (buff.Type != type || !IsBuffActive(buff, effect) || !buff.IsActive(filter)) continue;
        if (buff.ParamType == BuffParamType::Percent) {
            sum.percent += buff.Value;
        } else {
            sum.absolute += std::trunc(buff.Value);
        }
    }
    return sum;
}

int Combine(float value, BuffSum raise, BuffSum lower) {
    // The product must be rounded to a float before the addition. Kept any wider, as by a fused multiply-add, 100
    // plus 10 % lies just above 110 and is rounded up to 111.
    const volatile float product = ((1 + raise.percent) - lower.percent) * value;
    // The number is whole by now; this only brings it into the range of an int.
    return QZUtils::RoundHalfUp(std::ceil((raise.absolute - lower.absolute) + product));
}

BuffSum SumGemDebuffs(BuffEffectType effect, BuffSpan buffs, const BuffFilter& filter) {
    return effect == BuffEffectType::GemDamage ? Sum(BuffType::Debuff, effect, buffs, filter) : BuffSum();
}

}  // namespace

bool IsBuffActive(const BuffData& buff, BuffEffectType effect) {
    using enum BuffEffectType;
    if (buff.Effect != GemDamageAndMoveEffectImprove) return buff.Effect == effect;
    return effect == GemDamage || effect == MoveEffectImprove || effect == MoveSubmissionDamage;
}

int GetWrestlerDamageBoostR15(BuffEffectType effect, BuffSpan attacker, BuffSpan defender, float value,
                              const BuffFilter& filter) {
    const BuffSum raise = Sum(BuffType::Buff, effect, attacker, filter);
    return Combine(value, raise, Sum(BuffType::Debuff, effect, defender, filter));
}

int GetBoostEffectR15(BuffEffectType effect, BuffSpan buffs, float value, const BuffFilter& filter) {
    return Combine(value, Sum(BuffType::Buff, effect, buffs, filter), SumGemDebuffs(effect, buffs, filter));
}

BoostPreview GetBoostPreviewEffectR15(BuffEffectType effect, BuffSpan buffs, float value, const BuffFilter& filter) {
    return {Combine(value, Sum(BuffType::Buff, effect, buffs, filter), {}),
            SumGemDebuffs(effect, buffs, filter).percent};
}

bool IsBoostPreviewActiveLose(BuffSpan buffs, const BuffFilter& filter) {
    return std::ranges::any_of(buffs, [&](const BuffData& buff) {
        return IsBuffActive(buff, BuffEffectType::GemDamage) && buff.IsActive(filter);
    });
}
