/*
 * Derives prices, requirements and coin animations from the tuning values that are loaded at the
 * moment of the call, and stores nothing itself. The lists come from the shared TuningSeries
 * behind GetSeries(). A rarity outside its list gives NotAvailable, whereas a trainer slot or a
 * combo past the end takes the last entry.
 */
#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"

namespace {

constexpr float smallestCoinScale = 0.5f;
constexpr float largestCoinScale = 2;
constexpr int shownTrainerSlots = 3;

// Both numbers are used as divisors, and the threshold is also an upper bound for std::clamp, so
// neither may be 0 or less.
bool IsUsable(const CoinBucket& bucket) {
    return bucket.coinThreshold > 0 && bucket.coinValue > 0;
}

int GetForRarity(const std::vector<int>& values, int rarity) {
    return rarity >= 1 && rarity <= std::ssize(values) ? values[rarity - 1] : MiscParams::NotAvailable;
}

/// The entry nearest to the position; 0 for an empty list.
int GetNearest(const std::vector<int>& values, int64_t position) {
    // The empty case must come first, because std::clamp is undefined when its upper bound, here
    // -1, is below its lower one.
    return values.empty() ? 0 : values[std::clamp<int64_t>(position, 0, std::ssize(values) - 1)];
}

}  // namespace

DateTime MiscParams::FightCardTicketRestoreDate() {
    using std::chrono::weeks;
    const DateTime date = GetSeries().ticketRestoreDate;
    const weeks passed = std::chrono::floor<weeks>(QZUtils::ServerTimeUtc() - date);
    // Three days before the date, `passed` is -1 and the date itself is returned. Ten days after
    // it, `passed` is 1 and the answer is the date plus two weeks.
    return date + std::max(passed + weeks(1), weeks(0));
}

int MiscParams::GetTravelCoinCount(int realCount) {
    int coins = 0;
    for (const CoinBucket& bucket : CoinBuckets()) {
        if (!IsUsable(bucket)) continue;
        // With buckets {10, 1} and {100, 10}, an amount of 60 gives 10 coins for the first 10 and
        // 5 for the other 50. What exceeds all thresholds together adds no coins.
        const int taken = std::clamp(realCount, 0, bucket.coinThreshold);
        realCount -= taken;
        coins += taken / bucket.coinValue;
    }
    return coins;
}

std::vector<MiscParams::TravelCoin> MiscParams::GetTravelCoinCount2(int realCount) {
    std::vector<TravelCoin> piles;
    const int last = static_cast<int>(CoinBuckets().size()) - 1;
    for (int i = last; i >= 0; --i) {
        const CoinBucket& bucket = CoinBuckets()[i];
        if (!IsUsable(bucket) || realCount < bucket.coinThreshold) continue;
        const float size = static_cast<float>(i) / static_cast<float>(std::max(last, 1));
        // Here the threshold is what one coin is worth and `coinValue` caps the number of coins.
        // With buckets {10, 5} and {100, 3}, 437 flies as 3 coins of 100 and 3 of 10.
        piles.push_back({.coinAmount = std::min(realCount / bucket.coinThreshold, bucket.coinValue),
                         .coinScale = smallestCoinScale + (largestCoinScale - smallestCoinScale) * size,
                         .coinValue = bucket.coinThreshold});
        realCount %= bucket.coinThreshold;
    }
    if (piles.empty() && realCount >= 1) piles.push_back({1, smallestCoinScale, realCount});
    return piles;
}

int MiscParams::GetResurrectionCost(int rarity, int resurrectCount) {
    // The sum is made in 64 bits because NotAvailable is the highest int, and adding an increase
    // to it would overflow.
    const int64_t cost = GetForRarity(ResurrectCost(), rarity) +
                         int64_t{std::max(resurrectCount, 0)} * GetForRarity(ResurrectCostIncrease(), rarity);
    return static_cast<int>(std::clamp<int64_t>(cost, 0, NotAvailable));
}

int MiscParams::GetRecoveryFromInjuryCost(int rarity) {
    return GetForRarity(InjuryRecoveryCost(), rarity);
}

int MiscParams::GetInjuryMinute(int rarity) {
    return GetForRarity(InjuryMinute(), rarity);
}

int MiscParams::GetStarHPReq(int star) {
    switch (star) {
    case 0: return OneStarHPReq();
    case 1: return TwoStarHPReq();
    case 2: return ThreeStarHPReq();
    default: return NotAvailable;
    }
}

float MiscParams::GetMatchComboMultiplier(int comboCount) {
    const std::vector<float>& bonuses = ComboMultipliers();
    if (comboCount < 2 || bonuses.empty()) return 1;
    // The check above keeps `comboCount - 2` from wrapping round as an unsigned number. With
    // bonuses 0.25 and 0.5, a combo of 3 or more gives 1.5.
    return 1 + bonuses[std::min<size_t>(comboCount - 2, bonuses.size() - 1)];
}

int MiscParams::GetTrainerSlotRequirement(int slot) {
    return GetNearest(TrainerSlotPlayerLevelRequirement(), slot);
}

int MiscParams::GetTrainerSlotCount(int rankLevel) {
    int open = 0;
    for (int slot = 0; slot < shownTrainerSlots; ++slot) open += !IsTrainerSlotLocked(slot, rankLevel);
    return open;
}

int MiscParams::GetPlayerLevelForRequiredTrainerCount(int trainerCount) {
    std::vector<int> levels = TrainerSlotPlayerLevelRequirement();
    // In ascending order, entry n - 1 is the level at which n slots are open: for levels 5, 1 and
    // 9, two trainers need level 5.
    std::ranges::sort(levels);
    return GetNearest(levels, int64_t{trainerCount} - 1);
}
