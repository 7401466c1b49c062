#include "modes/pve/rules/LeagueDifficulties.h"

#include <gtest/gtest.h>

#include "core/params/MiscParams.h"
#include "support/TextTables.h"

namespace {

TEST(LeagueDifficultiesTest, EachQuestLineHasItsOwnDifficulties) {
    const TextTables tables;
    MiscParams::Instance().LoadText(R"([{"Parameter": "Difficulty_1_PVE_Regular", "Value": true},
                                        {"Parameter": "Difficulty_2_PVE_Mission", "Value": true}])");
    using enum QuestLineEnum;
    const std::tuple<int, QuestLineEnum, bool> cases[] = {{1, Tutorial, true},   {2, Main, false},  {1, Event, false},
                                                          {2, Recurrent, true},  {0, Daily, true},  {1, Daily, false},
                                                          {0, FightCard, false}, {-1, Main, false}, {99, Main, false}};
    for (const auto& [difficulty, questLine, isOpen] : cases) {
        EXPECT_EQ(LeagueDifficulties::CanLeagueUnlock(difficulty, {questLine, false, true}), isOpen)
            << GetEnumName(questLine) << " " << difficulty;
    }
    EXPECT_FALSE(LeagueDifficulties::CanLeagueUnlock(0, {.hasMap = false}));
    EXPECT_FALSE(LeagueDifficulties::CanLeagueUnlock(0, {.isFightCard = true, .hasMap = true}));
}

}  // namespace
