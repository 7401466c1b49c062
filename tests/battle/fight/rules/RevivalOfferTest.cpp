/*
 * Checks the XP offered for a revival against the talents of both teams, starting from 120. A
 * stronger player gets less, and the results stop at 24 and 240, a fifth and twice the start: 650
 * against 100 gives no less than 9000 against 200.
 */
#include "battle/fight/rules/RevivalOffer.h"

#include <gtest/gtest.h>

#include "core/params/MiscParams.h"
#include "support/ItemTables.h"

TEST(RevivalOfferTest, TheXPAtStakeFollowsTheTeamsTalentsWithinItsLimits) {
    ItemTables tables;
    tables.Load<MiscParams>(R"([{"Parameter": "XPRatio", "Value": 150}])");
    struct Case {
        int playerTalent, opponentTalent, xp;
    };
    const Case cases[] = {{650, 400, 60},  {850, 400, 43}, {200, 9000, 240},
                          {9000, 200, 24}, {650, 100, 24}, {150, 151, 120}};
    for (const auto& [player, opponent, xp] : cases)
        EXPECT_EQ(RevivalOffer::GetXP(120, player, opponent), xp) << player << " against " << opponent;
}
