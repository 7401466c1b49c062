#pragma once

#include <functional>
#include <string>

/// Where a total of experience stands on a level curve, under a cap. It describes a player's rank and the level of
/// a wrestler or a weapon.
struct XPLevelData {
    int mCurrentXP = 0;
    int mCurrentLevel = 0;
    int mXPToReachCurrentLevel = 0;
    /// This and `mRemainingXPToLevelUp` are the highest int at the cap.
    int mXPToPassCurrentLevel = 0;
    int mRemainingXPToLevelUp = 0;
    /// At the cap, these three describe the level before it, completed.
    int mTotalXPInCurrentLevel = 0;
    int mXPEarnedWithinCurrentLevel = 0;
    float mPercentThroughCurrentLevel = 0;
    bool mIsAtMaxLevel = false;
    /// The cap, and the experience that is still missing to it.
    int mMaxLevel = 0;
    int mXPToReachMaxLevel = 0;

    static XPLevelData Measure(int xp, int level, int levelCap, const std::function<int(int level)>& xpToReach);

    /// "12", or "Level 12" when verbose.
    std::string GetLevelString(bool verbose) const;
    /// "50/200", or an empty text at the cap.
    std::string GetXpCountString() const;
    /// "25%", or "MAX" at the cap.
    std::string GetXpPercentString() const;
};
