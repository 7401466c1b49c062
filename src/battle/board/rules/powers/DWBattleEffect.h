#pragma once

#include <algorithm>
#include <memory>
#include <typeinfo>
#include <vector>

#include "battle/board/rules/core/GemType.h"

/// Changes one rule of a battle for some turns. Powers and power-ups make them; `BattleEffects` keeps them.
class DWBattleEffect {
public:
    virtual ~DWBattleEffect() = default;

    virtual float GetScoreMultiplier() const { return 1; }
    /// What is added to the cost of a power.
    virtual float GetPowerBoostAmount(int /*powerCost*/) const { return 0; }
    virtual bool PreventsSpawn(GemType) const { return false; }
    /// The least share of new pieces that this gem has, from 0 to 1.
    virtual float GetSpawnRate(GemType) const { return 0; }
};

/// Multiplies the points of all that is destroyed.
class DWBattleEffectMultiplyScore : public DWBattleEffect {
public:
    explicit DWBattleEffectMultiplyScore(float multiplier) : scoreMultiplier(multiplier) {}
    float GetScoreMultiplier() const override { return scoreMultiplier; }

private:
    float scoreMultiplier;
};

/// The same from the star-boost power-up, which the HUD tells apart.
class DWBattleEffectStarBoost : public DWBattleEffectMultiplyScore {
public:
    using DWBattleEffectMultiplyScore::DWBattleEffectMultiplyScore;
};

/// Changes the cost of cheap powers by one amount and that of dear ones by another.
class DWBattleEffectPowerBoost : public DWBattleEffect {
public:
    DWBattleEffectPowerBoost(int threshold, int belowThreshold, int aboveThreshold)
        : abilityCostThreshold(threshold), mpBelowThreshold(belowThreshold), mpAboveThreshold(aboveThreshold) {}
    float GetPowerBoostAmount(int powerCost) const override {
        return static_cast<float>(powerCost >= abilityCostThreshold ? mpAboveThreshold : mpBelowThreshold);
    }

private:
    int abilityCostThreshold;
    int mpBelowThreshold;
    int mpAboveThreshold;
};

/// No gem of one type spawns.
class DWBattleEffectPreventSpawn : public DWBattleEffect {
public:
    explicit DWBattleEffectPreventSpawn(GemType gemType) : targetGemType(gemType) {}
    bool PreventsSpawn(GemType gemType) const override { return gemType == targetGemType; }

private:
    GemType targetGemType;
};

/// One gem type has at least a given share of the new pieces.
class DWBattleEffectIncreaseSpawnRate : public DWBattleEffect {
public:
    DWBattleEffectIncreaseSpawnRate(GemType gemType, float share)
        : targetGemType(gemType), spawnRate(std::clamp(share, 0.f, 1.f)) {}
    float GetSpawnRate(GemType gemType) const override { return gemType == targetGemType ? spawnRate : 0; }

private:
    GemType targetGemType;
    float spawnRate;
};

/// Character shards that were collected count even when the battle is lost.
class DWBattleEffectShardCapture : public DWBattleEffect {};

/// The effects of one battle, and what they come to together.
class BattleEffects {
public:
    /// It lasts for `turnCount` turns from `currentTurn`; when that is negative, until `Clear`.
    void AddBattleEffect(std::unique_ptr<DWBattleEffect> effect, int turnCount, int currentTurn);
    void RemoveExpiredBattleEffects(int currentTurn);
    void Clear() { entries.clear(); }

    /// Whether one of exactly this class is there.
    template <class Effect>
    bool ContainsBattleEffect() const {
        return std::ranges::any_of(entries, [](const Entry& entry) { return typeid(*entry.effect) == typeid(Effect); });
    }
    float GetScoreMultiplier() const;
    float GetPowerBoostAmount(int powerCost) const;
    bool IsSpawnPrevented(GemType gemType) const;
    /// The highest share that any gives.
    float GetSpawnRate(GemType gemType) const;

private:
    struct Entry {
        std::unique_ptr<DWBattleEffect> effect;
        int turnCount;
        int startTurn;
    };

    std::vector<Entry> entries;
};
