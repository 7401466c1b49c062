#include "loot/rules/RewardLists.h"

#include <gmock/gmock.h>

#include "core/tables/ContentFolder.h"
#include "support/TextTables.h"

namespace {

using testing::ElementsAre;

class RewardListsTest : public testing::Test {
protected:
    RewardListsTest() { Tables::LoadAll(ContentFolder::Demo()); }

    TextTables tables;
};

TEST_F(RewardListsTest, SumsKeepTheirOrderAndLeaveTheirSourcesAlone) {
    const std::vector rewards{RewardEntry("HardCurrency:2"), RewardEntry("SoftCurrency:9", {.count = 0}), RewardEntry(),
                              RewardEntry("HardCurrency:3")};
    RewardCombine sum;
    sum.AddRewards(rewards);
    sum.AddItem("NoSuchThing", 4);
    std::vector<std::string> totals;
    for (const RewardEntry& reward : sum.GetList())
        totals.push_back(fmt::format("{}:{}", reward.GetItemID(), reward.Amount));
    EXPECT_THAT(totals, ElementsAre("HardCurrency:5", "SoftCurrency:0"));
}

TEST_F(RewardListsTest, DropsAreListedOnceWithTheirRangeAndMoneyComesLast) {
    RewardRangeList drops;
    for (const char* reward : {"SoftCurrency:5", "Gear_Tape_1", "SoftCurrency:2", "HardCurrency", "Skin_oma_Gala",
                               "SoftCurrency:9", "Shard_owl:3", "Poster_oma"})
        drops.AddRewardToList(RewardEntry(reward));
    drops.AddRewardToList({});
    drops.SortRewardList();
    std::vector<std::string> lines;
    for (const RewardRangeEntry& line : drops.entries)
        lines.push_back(fmt::format("{} {}-{}", line.Entry.GetItemID(), line.min, line.max));
    EXPECT_THAT(lines, ElementsAre("Poster_oma 1-1", "Shard_owl 3-3", "Skin_oma_Gala 1-1", "Gear_Tape_1 1-1",
                                   "HardCurrency 1-1", "SoftCurrency 2-9"));
}

}  // namespace
