/*
 * Scales a quest's XP by the two teams' talents, measured above a shared base.
 */
#include "battle/fight/rules/RevivalOffer.h"

#include <algorithm>
#include <cmath>

#include "core/params/MiscParams.h"

int RevivalOffer::GetXP(int xpReward, int playerTalent, int opponentTalent) {
    const int ratio = MiscParams::XPRatio();
    // Equal talent would divide by zero.
    const double divisor = playerTalent == ratio ? 1 : playerTalent - ratio;
    // With a ratio of 100, talents of 200 against 150 give half the XP.
    return static_cast<int>(std::lround(std::clamp((opponentTalent - ratio) / divisor, 0.2, 2.0) * xpReward));
}
