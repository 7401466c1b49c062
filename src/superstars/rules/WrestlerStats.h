#pragma once

#include <optional>
#include <vector>

#include "superstars/tables/WrestlerStat.h"
#include "superstars/tables/XPLevelData.h"

class BoostItem;
class WrestlerData;

/// The level, stats and talent that follow from a wrestler's experience and gear. A wrestler keeps one and makes it
/// anew when its inputs no longer match, so nobody has to announce a change.
class WrestlerStats {
public:
    struct Inputs {
        const WrestlerData* form = nullptr;
        int xp = 0;
        /// This is 0 when no rank limits the level.
        int rankLevel = 0;
        int gearLevel = 0;
        FilledGearSlots gearSlots;

        bool operator==(const Inputs&) const = default;
    };

    /// What gear adds. Each boost is measured against the base stats alone, so boosts do not compound.
    struct GearBonus {
        PerStat<int> PersistentParameterBoost;
        /// The boosts that change no stat. They act in the fight instead.
        std::vector<const BoostItem*> PersistentBuffs;
    };

    Inputs inputs;
    XPLevelData level;
    /// The stats without gear.
    PerStat<int> base;
    /// The talent that the level and the gear bring.
    int levelPower = 0;
    int gearPower = 0;

    WrestlerStats() = default;
    explicit WrestlerStats(const Inputs& inputs);

    /// This is worked out when first asked for, because lists that only sort by talent never need it.
    const GearBonus& GetGearBonus() const;

    /// How far the stats have grown at a level: 0 at level 1 and 1 at the form's highest.
    static float LevelGrowth(const WrestlerData& form, int level);

private:
    mutable std::optional<GearBonus> gearBonus;
};
