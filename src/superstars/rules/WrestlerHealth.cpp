#include "superstars/rules/WrestlerHealth.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/params/MiscParams.h"

namespace {

constexpr int highestInt = std::numeric_limits<int>::max();

/// Cuts toward zero. Years of absence, or an injury without a set length, give numbers that no int holds.
int ToInt(double number) {
    return static_cast<int>(std::clamp<double>(number, -highestInt, highestInt));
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
        const int64_t hp = int64_t{CurrentHP} + ToInt(rate * static_cast<float>(elapsed));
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
    } else {
        // Rounding up keeps a wrestler with a sliver of health from being stored as knocked out.
        Set(hp < 1 ? 0 : static_cast<int>((int64_t{hp} * rules.baseHP + rules.fullHP - 1) / rules.fullHP), rules);
    }
}

bool WrestlerHealth::IsInjured(const HealthRules& rules) {
    if (HPInjuredTime == 0) return false;
    const int secondsLeft = GetTimeUntilRecovery(rules);
    if (secondsLeft >= 0) return true;
    Set(std::max(ToInt(rules.fullRate * static_cast<float>(-secondsLeft)), 1), rules);
    return false;
}

int64_t WrestlerHealth::GetTimeOfRecovery(const HealthRules& rules) const {
    return HPInjuredTime == 0 ? 0 : HPInjuredTime + rules.injurySeconds;
}

int WrestlerHealth::GetTimeUntilRecovery(const HealthRules& rules) const {
    if (HPInjuredTime == 0) return 0;
    return ToInt(static_cast<double>(GetTimeOfRecovery(rules) - (rules.isFrozen ? 0 : rules.now)));
}

int WrestlerHealth::GetTimeUntilFull(const HealthRules& rules) {
    const int missing = rules.fullHP - Get(rules);
    const double injuryLeft = GetTimeUntilRecovery(rules);
    if (missing <= 0) return ToInt(injuryLeft);
    return rules.fullRate > 0 ? ToInt(injuryLeft + static_cast<float>(missing) / rules.fullRate) : highestInt;
}

int WrestlerHealth::GetRequiredPacks(const HealthRules& rules) {
    const int hp = Get(rules);
    if (hp >= rules.fullHP) return 0;
    const int missing = rules.fullHP - hp + (hp == 0 ? 1 : 0);
    const int perPack = std::max(MiscParams::HealthPackHealAmount(), 1);
    return GetInjurySurcharge(hp) + (missing + perPack - 1) / perPack;
}

int WrestlerHealth::GetPacksForOneHeal(const HealthRules& rules) {
    const int hp = Get(rules);
    return hp >= rules.fullHP ? 0 : GetInjurySurcharge(hp) + 1;
}

void WrestlerHealth::HealOnce(const HealthRules& rules) {
    SetShown(Get(rules) + MiscParams::HealthPackHealAmount(), rules);
}

int WrestlerHealth::CalculateHPWithPersistentBoost(int stored, const HealthRules& rules) {
    if (rules.baseHP <= 0) return stored;
    const float fraction = static_cast<float>(stored) / static_cast<float>(rules.baseHP);
    return std::max(stored, ToInt(fraction * static_cast<float>(rules.fullHP)));
}
