#include "superstars/rules/WrestlerHealth.h"

#include <algorithm>
#include <cmath>

#include "core/params/MiscParams.h"
#include "superstars/tables/Saturate.h"

namespace {

int DivideRoundingUp(int64_t amount, int divisor) {
    return static_cast<int>((amount + divisor - 1) / divisor);
}

int GetInjurySurcharge(int hp) {
    return hp == 0 ? MiscParams::HealthPackRemoveInjuryCost() : 0;
}

}  // namespace

int WrestlerHealth::Get(const HealthRules& rules) {
    if (IsInjured(rules)) return 0;
    if (HPUpdatedTime != 0) {
        // A start in the future comes from a clock that was off. It counts as just as far in the past.
        const int64_t elapsed = std::abs(rules.now - HPUpdatedTime);
        HPUpdatedTime = rules.now - elapsed;
        const float rate = rules.isFrozen ? 0 : rules.baseRate;
        const int64_t hp = int64_t{CurrentHP} + Saturate(rate * static_cast<float>(elapsed));
        if (hp < rules.baseHP) return hp < 0 ? 0 : CalculateHPWithPersistentBoost(static_cast<int>(hp), rules);
    }
    HPUpdatedTime = 0;
    CurrentHP = rules.baseHP;
    return rules.fullHP;
}

bool WrestlerHealth::Set(int hp, const HealthRules& rules) {
    const bool isFull = hp >= rules.fullHP;
    CurrentHP = hp;
    HPInjuredTime = hp < 1 ? rules.now : 0;
    HPUpdatedTime = isFull ? 0 : rules.now;
    return isFull;
}

void WrestlerHealth::SetShown(int hp, const HealthRules& rules) {
    if (hp >= rules.fullHP) {
        *this = {.CurrentHP = rules.baseHP};
    } else if (hp > 0) {
        // Rounding up keeps a wrestler with a sliver of health from being stored as knocked out.
        Set(DivideRoundingUp(int64_t{hp} * rules.baseHP, rules.fullHP), rules);
    } else if (!IsInjured(rules)) {
        // An injury that is running already does not start over.
        Set(0, rules);
    }
}

bool WrestlerHealth::IsInjured(const HealthRules& rules) {
    if (HPInjuredTime == 0) return false;
    // One from a clock that was ahead begins now.
    HPInjuredTime = std::min(HPInjuredTime, rules.now);
    const int secondsLeft = GetTimeUntilRecovery(rules);
    if (secondsLeft >= 0) return true;
    Set(std::max(Saturate(rules.fullRate * static_cast<float>(-secondsLeft)), 1), rules);
    return false;
}

int64_t WrestlerHealth::GetTimeOfRecovery(const HealthRules& rules) const {
    return HPInjuredTime == 0 ? 0 : HPInjuredTime + rules.injurySeconds;
}

int WrestlerHealth::GetTimeUntilRecovery(const HealthRules& rules) const {
    if (HPInjuredTime == 0) return 0;
    return Saturate(static_cast<double>(GetTimeOfRecovery(rules) - (rules.isFrozen ? 0 : rules.now)));
}

int WrestlerHealth::GetTimeUntilFull(const HealthRules& rules) {
    const int missing = rules.fullHP - Get(rules);
    const double injuryLeft = GetTimeUntilRecovery(rules);
    if (missing <= 0) return Saturate(injuryLeft);
    return rules.fullRate > 0 ? Saturate(injuryLeft + static_cast<float>(missing) / rules.fullRate) : highestInt;
}

int WrestlerHealth::GetRequiredPacks(const HealthRules& rules) {
    const int hp = Get(rules);
    if (hp >= rules.fullHP) return 0;
    const int64_t missing = int64_t{rules.fullHP} - hp + (hp == 0 ? 1 : 0);
    return GetInjurySurcharge(hp) + DivideRoundingUp(missing, std::max(MiscParams::HealthPackHealAmount(), 1));
}

int WrestlerHealth::GetPacksForOneHeal(const HealthRules& rules) {
    const int hp = Get(rules);
    return hp >= rules.fullHP ? 0 : GetInjurySurcharge(hp) + 1;
}

void WrestlerHealth::HealOnce(const HealthRules& rules) {
    SetShown(Saturate(static_cast<double>(Get(rules)) + MiscParams::HealthPackHealAmount()), rules);
}

int WrestlerHealth::CalculateHPWithPersistentBoost(int stored, const HealthRules& rules) {
    if (rules.baseHP <= 0) return stored;
    const float fraction = static_cast<float>(stored) / static_cast<float>(rules.baseHP);
    return std::max(stored, Saturate(fraction * static_cast<float>(rules.fullHP)));
}
