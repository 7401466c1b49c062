#include <gtest/gtest.h>

#include "modes/fightcards/rules/TalentCurve.h"
#include "modes/fightcards/tables/FightCardData.h"
#include "modes/fightcards/tables/FightCardRewardsData.h"

namespace {

TEST(TalentCurveTest, OpponentsRiseWithTheLineup) {
    const struct {
        std::vector<int> lineup;
        int opponents;
        std::vector<int> talents;
    } cases[] = {
        {{1500, 800, 1600, 900}, 12, {640, 752, 864, 976, 1088, 1200, 1280, 1360, 1440, 1520, 1600, 1680}},
        {{1000}, 3, {800, 880, 960}},
        {{700, 700}, 3, {560, 640, 720}},
        {{100, 200}, 2, {400, 480}},
        {{1500, 800}, 1, {1840}},
        {{500, 2300, 2300, 2300, 2300, 2300, 2300, 2300, 2300, 2300}, 3, {400, 480, 560}},
        {{1000, 1000}, 0, {}},
    };
    for (const auto& [lineup, opponents, talents] : cases)
        EXPECT_EQ(TalentCurve().GetTalents(lineup, opponents), talents) << lineup.front();
}

TEST(TalentCurveTest, TheEstimateOfAMatchBeginsAtTheAverageAndRisesFasterForAnUnevenLineup) {
    const TalentCurve curve{.firstMatch = 0.5f, .adjustment = 0.1f};
    const std::pair<std::vector<int>, std::vector<int>> cases[] = {
        {{}, {0, 0, 0}}, {{1000, 1000}, {500, 500, 540}}, {{600, 1000}, {400, 400, 443}}};
    for (const auto& [lineup, talents] : cases) {
        for (int match = 0; match < std::ssize(talents); ++match)
            EXPECT_EQ(curve.EstimateMatch(lineup, match, 5), talents[match]) << match;
    }
}

TEST(FightCardDataTest, ATalentOutsideAllRangesEarnsTheFirstTier) {
    FightCardRewardsData low, high;
    std::tie(low.MinTalent, low.MaxTalent, high.MinTalent, high.MaxTalent) = std::tuple(100, 199, 200, 299);
    FightCardData card;
    EXPECT_EQ(card.FindTier(150), nullptr);
    card.Rewards = {&low, &high};
    for (const int talent : {0, 199, 300}) EXPECT_EQ(card.FindTier(talent), &low) << talent;
    EXPECT_EQ(card.FindTier(200), &high);
}

}  // namespace
