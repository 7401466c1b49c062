#include "social/factions/tables/FactionPerkData.h"

#include <gtest/gtest.h>

#include "support/TextTables.h"

namespace {

TEST(FactionPerkDataTest, ExperienceAddsUpToLevels) {
    TextTables tables;
    FactionPerksDataManager& levels = FactionPerksDataManager::Instance();
    levels.LoadText("[]");
    EXPECT_EQ(levels.GetFactionLevelFromExp(50), 0);
    EXPECT_EQ(levels.GetFactionExpMax(), std::numeric_limits<int>::max());
    levels.LoadText(R"([{"Level": "1", "Exp": 0}, {"Level": "2", "Exp": 100}, {"Level": "3", "Exp": 250}])");
    EXPECT_EQ(levels.GetFactionExpMax(), 350);
    for (const auto& [exp, level] : {std::pair(0, 1), {99, 1}, {100, 2}, {349, 2}, {350, 3}, {9999, 3}})
        EXPECT_EQ(levels.GetFactionLevelFromExp(exp), level) << exp;
}

}  // namespace
