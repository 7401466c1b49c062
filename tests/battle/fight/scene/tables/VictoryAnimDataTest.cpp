#include "battle/fight/scene/tables/VictoryAnimData.h"

#include <gmock/gmock.h>

#include "support/TextTables.h"

TEST(VictoryAnimDataTest, AWrestlersOwnVictoryComesFirstAndNobodyElseGetsItOrATeams) {
    const TextTables tables;
    VictoryAnimDataManager& victories = VictoryAnimDataManager::Instance();
    EXPECT_FALSE(victories.ChooseVictory("SS_oma"));
    victories.LoadText(R"([{"ID": "Team", "Tag": true, "WrestlerA_GroupID": "SS_owl", "WrestlerB_GroupID": "SS_oma"},
                           {"ID": "Common"}, {"ID": "Omas", "Exclusive": true, "WrestlerA_GroupID": "SS_oma"}])");
    EXPECT_EQ(victories.ChooseVictory("SS_oma")->ID, "Omas");
    for (int i = 0; i < 10; ++i) EXPECT_EQ(victories.ChooseVictory("SS_owl")->ID, "Common");
}
