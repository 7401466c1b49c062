/*
 * Derives a wrestler's level, base stats and talent from experience, rank and gear. The
 * constructor finds the level first, because the growth of the stats and the talent of the level
 * both depend on it. GetGearBonus later measures the gear's boosts against those finished base
 * stats and keeps the result for the life of the object.
 */
#include "superstars/rules/WrestlerStats.h"

#include <cmath>

#include "battle/fight/rules/buffs/BuffMath.h"
#include "superstars/tables/LevelCurve.h"
#include "superstars/tables/Saturate.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/upgrades/VornGearData.h"

namespace {

const VornGroupGearData* FindGearTrack(const WrestlerData& form) {
    return VornGearDataDataManager::Instance().GetData(form.SSGroupID, AllowNull);
}

/// Adds what a buff does to the base stats to `bonus`, and returns whether it raised a stat or a defence.
bool FoldIntoStats(const BuffData& buff, const PerStat<int>& base, WrestlerStats::GearBonus& bonus) {
    const BuffSpan buffs(&buff, 1);
    const int baseHP = base.Get(WrestlerStat::HP);
    // The boost function returns the whole boosted value, so the base is taken off again: 1000
    // boosted to 1100 is a gain of 100.
    const int healthGain = GetBoostEffectR15(BuffEffectType::Health, buffs, static_cast<float>(baseHP)) - baseHP;
    bonus.PersistentParameterBoost[WrestlerStat::HP] += healthGain;

    bool hasRaised = healthGain > 0;
    for (const GemType color : statColors) {
        const WrestlerStat stat = GetStatOfGemType(color);
        const BoostPreview preview = GetBoostPreviewEffectR15(BuffEffectType::GemDamage, buffs,
                                                              static_cast<float>(base.Get(stat)), {.gem = color});
        const int gain = preview.value - base.Get(stat);
        bonus.PersistentParameterBoost[stat] += gain;
        hasRaised |= gain > 0 || preview.defense >= 1;
    }
    return hasRaised;
}

}  // namespace

WrestlerStats::WrestlerStats(const Inputs& inputs) : inputs(inputs) {
    const WrestlerData& form = *inputs.form;
    const LevelCurve& curve = VornLevelDataManager::Instance();
    // The cap has to be known before the experience is turned into a level.
    level = curve.GetLevelData(curve.GetLevelCap(inputs.rankLevel, form.MaxLevel), inputs.xp);

    // The grace level may lie far above the form's last one, where the curve is very steep.
    const float growth = LevelGrowth(form, level.mCurrentLevel);
    std::ranges::transform(form.statRanges.values, base.values.begin(), [&](const MinMaxVal& range) {
        // The fraction of the gain is dropped before the minimum is added: a range of 100 to 200
        // at growth 0.414 gives 41, hence 141. The sum is a double and reaches Saturate before it
        // becomes an integer.
        const double gain = std::trunc(growth * static_cast<float>(range.max - range.min));
        return Saturate(range.min + gain);
    });

    levelPower = WrestlerDataManager::GetLevelPower(form.Rarity, level.mCurrentLevel);
    if (const VornGroupGearData* track = FindGearTrack(form))
        gearPower = track->GetPower(inputs.gearLevel, inputs.gearSlots);
}

const WrestlerStats::GearBonus& WrestlerStats::GetGearBonus() const {
    if (gearBonus) return *gearBonus;
    // The empty bonus is stored before the search for a track, so a wrestler without gear is not
    // looked up again.
    GearBonus& bonus = gearBonus.emplace();
    const VornGroupGearData* track = FindGearTrack(*inputs.form);
    if (!track) return bonus;
    for (const GearBoost* gear : track->GetPersistentBoosts(inputs.gearLevel, inputs.gearSlots)) {
        if (!FoldIntoStats(gear->buff, base, bonus)) bonus.PersistentBuffs.push_back(&gear->boost);
    }
    return bonus;
}

float WrestlerStats::LevelGrowth(const WrestlerData& form, int level) {
    // A form with a single level would divide by zero below. It stays at its minimum stats.
    if (form.MaxLevel < 2) return 0;
    const float linear = static_cast<float>(level - 1) / static_cast<float>(form.MaxLevel - 1);
    const float curved = std::exp2(linear) - 1;
    // GrowthFactor blends the two curves: 1 is the straight line and 0 the exponential one.
    // Halfway up, linear is 0.5 and curved about 0.414, so a factor of 0.5 gives about 0.457. Both
    // curves meet at 0 and at 1, so the factor does not alter the first or the highest level.
    return curved + (linear - curved) * form.GrowthFactor;
}
