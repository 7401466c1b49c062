#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/params/MinMaxVal.h"
#include "core/time/DateTime.h"

class TuningRows;

/// In a reward's animation, the amount up to `coinThreshold` flies as one coin for each `coinValue`.
struct CoinBucket {
    int coinThreshold = 0;
    int coinValue = 0;

    bool operator==(const CoinBucket&) const = default;
};

/// The tuning values that are put together from several keys, or that need more than a field reader.
/// `MiscParams` hands them out and says what they mean.
struct TuningSeries {
    static constexpr size_t gemTypeCount = 24;
    using TextPerGemType = std::array<std::string, gemTypeCount>;

    TuningSeries() = default;
    TuningSeries(const TuningRows& rows, int rarityCount, int difficultyCount, int trainerSlotCount);

    std::vector<CoinBucket> coinBuckets;
    std::vector<int> buyMoveCounts;
    std::vector<int> resurrectCost;
    std::vector<int> resurrectCostIncrease;
    std::vector<int> injuryRecoveryCost;
    std::vector<int> injuryMinute;
    std::array<int, 3> pvpFameDropReq{};
    std::array<int, 3> pvpFameDropBonuses{};
    std::array<int, 3> lootBoxHealBonus{};
    std::vector<bool> difficultiesMain;
    std::vector<bool> difficultiesMission;
    std::vector<bool> difficultiesDaily;
    TextPerGemType trainingPointUpsells;
    std::vector<std::string> firstPlayableCharacters;
    std::vector<MinMaxVal> powerFromLevel;
    std::vector<MinMaxVal> powerFromMove;
    std::vector<int> trainerSlotLevels;
    std::vector<float> comboMultipliers;
    DateTime ticketRestoreDate = zeroDateTime;
};
