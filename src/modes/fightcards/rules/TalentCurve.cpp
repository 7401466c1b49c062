#include "modes/fightcards/rules/TalentCurve.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace {

/// The position of the upper member of the first pair with the largest gap, in a rising order. Without a gap it is 0.
int FindLargestGap(const std::vector<int>& rising) {
    int position = 0;
    int largest = 0;
    for (int next = 1; next < std::ssize(rising); ++next) {
        const int gap = rising[next] - rising[next - 1];
        if (gap <= largest) continue;
        largest = gap;
        position = next;
    }
    return position;
}

/// A half goes to the even number.
int RoundToEven(float value) {
    return static_cast<int>(std::lrint(value));
}

}  // namespace

std::vector<int> TalentCurve::GetTalents(std::vector<int> lineup, int opponentCount) const {
    if (opponentCount < 1) return {};
    std::ranges::sort(lineup);
    if (opponentCount == 1)
        return {RoundToEven(difficulty * static_cast<float>(std::accumulate(lineup.begin(), lineup.end(), 0)))};

    const int gap = FindLargestGap(lineup);
    const int turningPoint = maxPoint * (gap + 1) / static_cast<int>(lineup.size());
    const int pivot = std::max(lineup[gap], minTalent);
    const int lowest = std::max(lineup.front(), minTalent);
    const int highest = std::max(lineup.back(), minTalent);
    const int firstSlope = std::max((pivot - lowest) / std::max(turningPoint - 1, 1), minSlope);
    const int stepsAfter = turningPoint < 2 ? 1 : maxPoint - turningPoint;
    const int secondSlope = turningPoint == maxPoint ? firstSlope : std::max((highest - pivot) / stepsAfter, minSlope);

    std::vector<int> talents = {RoundToEven(difficulty * static_cast<float>(lowest))};
    while (std::ssize(talents) < opponentCount) {
        const int slope = std::ssize(talents) < turningPoint ? firstSlope : secondSlope;
        talents.push_back(RoundToEven(static_cast<float>(talents.back()) + difficulty * static_cast<float>(slope)));
    }
    return talents;
}

int TalentCurve::EstimateMatch(const std::vector<int>& lineup, int match, int matchCount) const {
    if (lineup.empty()) return 0;
    const auto sum = static_cast<float>(std::accumulate(lineup.begin(), lineup.end(), 0));
    const float average = sum / static_cast<float>(lineup.size());
    const auto highest = static_cast<float>(std::ranges::max(lineup));
    const float spread = highest > 0 ? (highest - average) / highest : 0;
    int talent = RoundToEven(firstMatch * average);
    for (int next = 2; next <= match; ++next) {
        const float share = static_cast<float>(next) / static_cast<float>(matchCount);
        const float step = adjustment * (average + highest) / 2 * (spread + 1) * share;
        talent = RoundToEven(static_cast<float>(talent) + step);
    }
    return talent;
}
