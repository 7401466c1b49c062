#include "inventory/rules/WeaponRules.h"

#include <algorithm>
#include <array>

#include "core/params/MiscParams.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/LevelCurve.h"

namespace {

/// The colours of the first filters, in their order.
constexpr std::array filterColors = {GemType::Red,    GemType::Green,  GemType::Blue,
                                     GemType::Purple, GemType::Yellow, GemType::Black};

/// A weapon's experience ends here, so that sums of it cannot overflow.
constexpr int64_t mostXp = 1'000'000'000;

int GetSortKey(const WeaponItem& weapon, WeaponListing::SortType type) {
    switch (type) {
    case WeaponListing::SortType::Talent: return weapon.Talent();
    case WeaponListing::SortType::Level: return weapon.Level();
    case WeaponListing::SortType::Rarity: return weapon.Weapon->Rarity;
    }
    return 0;
}

int64_t GetXpFrom(const WeaponItem& consumed, const WeaponItem& improved) {
    const int64_t xp = int64_t{consumed.Xp} + consumed.Weapon->XpValue;
    if (consumed.Weapon != improved.Weapon) return xp;
    return static_cast<int64_t>(static_cast<float>(xp) * MiscParams::DuplicateWeaponXPMultiplier());
}

}  // namespace

void WeaponListing::Toggle(FilterType filter) {
    const auto index = static_cast<size_t>(filter);
    if (index < filterColors.size()) {
        for (size_t other = 0; other < filterColors.size(); ++other) filters[other] = filters[other] && other == index;
    }
    filters.flip(index);
}

bool WeaponListing::Passes(const WeaponItem& weapon, Marks marks) const {
    for (size_t index = 0; index < filterColors.size(); ++index) {
        if (filters[index] && weapon.Weapon->Color != filterColors[index]) return false;
    }
    if (IsOn(FilterType::New) && !marks.isNew) return false;
    if (IsOn(FilterType::Unequipped) && marks.isEquipped) return false;
    return !IsOn(FilterType::Selected) || marks.isSelected;
}

void WeaponListing::Sort(std::vector<WeaponPtr>& weapons) const {
    const int sign = isReversed ? 1 : -1;
    std::ranges::stable_sort(weapons, {},
                             [&](const WeaponPtr& weapon) { return sign * GetSortKey(*weapon, sortType); });
}

bool WeaponRules::FitsClass(const WeaponItem& weapon, const WrestlerItem& wrestler) {
    return weapon.Weapon->Color == wrestler.Form->GetCharacterClass();
}

bool WeaponRules::HasLevelFor(const WeaponItem& weapon, const WrestlerItem& wrestler) {
    return wrestler.Level() >= weapon.Level();
}

WeaponImprovement WeaponRules::PlanImprovement(const WeaponItem& weapon, std::span<const WeaponPtr> consumed) {
    int64_t gain = 0;
    for (const WeaponPtr& other : consumed) gain += GetXpFrom(*other, weapon);

    const LevelCurve& curve = WeaponLevelDataManager::Instance();
    const int maxLevel = weapon.Weapon->MaxLevel;
    WeaponImprovement plan{.gainedXp = static_cast<int>(std::min(gain, mostXp - weapon.Xp))};
    const int xp = weapon.Xp + plan.gainedXp;
    plan.cost = curve.CalcSCCostForXP(weapon.Xp, plan.gainedXp);
    plan.newLevel = std::min(curve.GetLevelAtXP(xp), maxLevel);
    plan.reachesMaxLevel = plan.newLevel == maxLevel;
    plan.progress = static_cast<float>(plan.newLevel) + (plan.reachesMaxLevel ? -0.001f : curve.GetFillRatio(xp));
    return plan;
}
