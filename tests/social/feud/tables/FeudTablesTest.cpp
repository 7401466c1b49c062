#include "social/feud/tables/FactionFeudData.h"
#include "social/feud/tables/FactionFeudLeaderboardData.h"
#include "social/feud/tables/FactionFeudTrophyData.h"
#include "support/TextTables.h"

using testing::ElementsAre;

namespace {

TEST(FeudTablesTest, AllRowsWithItsIdBelongToALeaderboard) {
    const TextTables tables;
    auto& leaderboards = FactionFeudLeaderboardDataManager::Instance();
    leaderboards.LoadText(R"([{"LeaderboardID": "A", "MinimumRank": 1}, {"LeaderboardID": "^", "MinimumRank": 2},
        {"LeaderboardID": "^", "MinimumRank": 3}, {"LeaderboardID": "B", "MinimumRank": 1},
        {"LeaderboardID": "A", "MinimumRank": 11}])");
    const auto getRanks = [&](const char* id) {
        std::vector<int> ranks;
        for (const FactionFeudLeaderboardTierData& tier : leaderboards.GetData(id)->tiers)
            ranks.push_back(tier.minimumRank);
        return ranks;
    };
    EXPECT_THAT(getRanks("A"), ElementsAre(1, 2, 3, 11));
    EXPECT_THAT(getRanks("B"), ElementsAre(1));
}

TEST(FeudTablesTest, ATrophyWithoutBoostsPromisesNothing) {
    EXPECT_EQ(FactionFeudTrophyData().DescribeBoosts("!!FF_TROPHY_INFO"), "");
}

TEST(FeudTablesTest, AnEmptyCellAllowsNoConsumables) {
    const TextTables tables;
    JsonObject row{{"PrepTime", "2024-01-01"}, {"StartTime", "2024-01-01"}, {"EndTime", "2024-01-02"}};
    const auto readLimit = [&] {
        FactionFeudData feud;
        feud.Populate(row);
        return feud.consumableLimit;
    };
    EXPECT_EQ(readLimit(), 1);
    row["ConsumableLimit"] = "";
    EXPECT_EQ(readLimit(), 0);
}

}  // namespace
