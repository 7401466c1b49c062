#pragma once

#include <bitset>
#include <span>
#include <vector>

#include "superstars/rules/IWrestlerOwner.h"

/// What consuming other weapons would make of a weapon. The screen shows this and the server carries it out.
struct WeaponImprovement {
    int gainedXp = 0;
    /// The price in coins.
    int cost = 0;
    int newLevel = 1;
    bool reachesMaxLevel = false;
    /// The new level, plus the fraction of it that is done. At the weapon's last level it stays just below that.
    float progress = 0;
};

/// Which weapons the weapon cache lists, and in which order.
struct WeaponListing {
    enum class SortType { Talent, Level, Rarity };
    enum class FilterType { Red, Green, Blue, Purple, Yellow, Black, New, Unequipped, Selected, Count };
    /// What the filters ask about a weapon and only the screen knows.
    struct Marks {
        bool isNew = false;
        bool isEquipped = false;
        bool isSelected = false;
    };

    SortType sortType = SortType::Talent;
    /// The best weapon comes first unless this is set.
    bool isReversed = false;
    std::bitset<static_cast<size_t>(FilterType::Count)> filters;

    bool IsOn(FilterType filter) const { return filters[static_cast<size_t>(filter)]; }
    /// A colour replaces any other colour.
    void Toggle(FilterType filter);
    bool Passes(const WeaponItem& weapon, Marks marks) const;
    /// Equal weapons keep their order.
    void Sort(std::vector<WeaponPtr>& weapons) const;
};

namespace WeaponRules {

bool FitsClass(const WeaponItem& weapon, const WrestlerItem& wrestler);
/// A wrestler must have at least the weapon's level to take it up.
bool HasLevelFor(const WeaponItem& weapon, const WrestlerItem& wrestler);

WeaponImprovement PlanImprovement(const WeaponItem& weapon, std::span<const WeaponPtr> consumed);

}  // namespace WeaponRules
