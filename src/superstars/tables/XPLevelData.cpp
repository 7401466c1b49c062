/*
 * Works out where an amount of experience lies between two levels, and words the result for
 * display. The caller supplies the level and a function that gives the total experience for a
 * level; Measure does not check that the level fits the experience. The text methods read the
 * finished state and do no lookups on the curve.
 */
#include "superstars/tables/XPLevelData.h"

#include <algorithm>
#include <limits>

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"

XPLevelData XPLevelData::Measure(int xp, int level, int levelCap, const std::function<int(int)>& xpToReach) {
    XPLevelData state;
    state.mCurrentXP = xp;
    state.mCurrentLevel = level;
    state.mMaxLevel = levelCap;
    state.mIsAtMaxLevel = level >= levelCap;
    state.mXPToReachCurrentLevel = xpToReach(level);
    // The cap is handled apart because the curve may have no level after it to ask for. If level 9
    // takes 800 and level 10, the cap, takes 1000, the state shows 200 of 200 earned.
    if (state.mIsAtMaxLevel) {
        state.mXPToPassCurrentLevel = state.mRemainingXPToLevelUp = std::numeric_limits<int>::max();
        state.mTotalXPInCurrentLevel = state.mXPToReachCurrentLevel - xpToReach(level - 1);
        state.mXPEarnedWithinCurrentLevel = state.mTotalXPInCurrentLevel;
        state.mPercentThroughCurrentLevel = 1;
        return state;
    }

    // With 250 experience at level 3, which takes 200, and level 4 at 400, the level has a size of
    // 200, of which 50 are earned and 150 remain. The fraction is 0.25.
    state.mXPToPassCurrentLevel = xpToReach(level + 1);
    state.mRemainingXPToLevelUp = state.mXPToPassCurrentLevel - xp;
    state.mTotalXPInCurrentLevel = state.mXPToPassCurrentLevel - state.mXPToReachCurrentLevel;
    state.mXPEarnedWithinCurrentLevel = xp - state.mXPToReachCurrentLevel;
    // Two levels may take the same total, and the lower bound of 1 then prevents a division by
    // zero.
    const auto levelSize = static_cast<float>(std::max(state.mTotalXPInCurrentLevel, 1));
    state.mPercentThroughCurrentLevel = std::clamp(state.mXPEarnedWithinCurrentLevel / levelSize, 0.0f, 1.0f);
    state.mXPToReachMaxLevel = xpToReach(levelCap) - xp;
    return state;
}

std::string XPLevelData::GetLevelString(bool verbose) const {
    const std::string number = std::to_string(mCurrentLevel);
    return verbose ? QelLocalization::Get("!!SORT_LEVEL") + " " + number : number;
}

std::string XPLevelData::GetXpCountString() const {
    return mIsAtMaxLevel ? "" : fmt::format("{}/{}", mXPEarnedWithinCurrentLevel, mTotalXPInCurrentLevel);
}

std::string XPLevelData::GetXpPercentString() const {
    if (mIsAtMaxLevel) return QelLocalization::Get("!!MAX");
    // The cast cuts the fraction off, so 199 of 200 shows as 99 and not as 100.
    return FillText("!!PERCENT", {static_cast<int>(mPercentThroughCurrentLevel * 100)});
}
