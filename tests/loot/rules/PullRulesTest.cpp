#include "core/util/QelRandom.h"
#include "loot/rules/LootRolls.h"
#include "loot/rules/PullPrice.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GachaWeightTable.h"
#include "profile/tables/CurrencyData.h"
#include "support/DemoTables.h"
#include "support/DropOdds.h"

namespace {

std::string GetKey(const RewardEntry& reward) {
    return fmt::format("{}:{}", reward.GetItemID(), reward.Amount);
}

/// Rolls a table so often that a wrong weight shows, and compares what came with what its weights promise.
void CompareWeightsWithRolls(const GachaEventData& event, const GachaWeightTable& table, int guaranteedPulls) {
    constexpr int rolls = 100'000;
    SCOPED_TRACE(table.ID);
    std::map<std::string, double> promised;
    for (const DropChance& drop : DropOdds::OfPull(table)) promised[GetKey(drop.reward)] += drop.chance;

    QelRandom::SetSeed(1);
    std::map<std::string, int> counts;
    for (const RewardEntry& reward : LootRolls::RollGacha(event, rolls, guaranteedPulls * rolls))
        ++counts[GetKey(reward)];
    double total = 0;
    for (const auto& [key, chance] : promised) {
        const double deviation = std::sqrt(rolls * chance * (1 - chance));
        EXPECT_NEAR(counts[key], rolls * chance, 5 * deviation + 0.5) << key;
        total += chance;
    }
    EXPECT_NEAR(total, 1, 1e-9);
    EXPECT_EQ(counts.size(), promised.size());
}

TEST(PullRulesTest, RollsFollowTheWeightsOfTheTables) {
    const DemoTables tables;
    for (const GachaEventData* event : GachaEventDataManager::Instance().GetDatabase()) {
        if (event->WeightTable) CompareWeightsWithRolls(*event, *event->WeightTable, 0);
        if (event->GuaranteedDropWeightTable) CompareWeightsWithRolls(*event, *event->GuaranteedDropWeightTable, 1);
    }
}

TEST(PullRulesTest, APackIsReducedByWholeUnitsAndAClaimNever) {
    CurrencyData diamonds, token, plain;
    token.AlternateCurrency = &diamonds;
    token.AlternateCurrencyCost = 30;
    GachaEventData event;
    event.Currency = &token;
    event.Cost = 1;
    event.GachaPullOptions = {{{10, 0.15f}, {0, 0}, {20, 0.333f}}};

    struct {
        int pulls;
        int64_t price;
        int percent;
        int guaranteed;
    } packs[] = {{1, 30, 0, 0}, {10, 255, 15, 0}, {20, 401, 33, 1}};
    for (const auto& [pulls, price, percent, guaranteed] : packs) {
        const PullPrice pack = PullPrice::OfPack(event, pulls).value();
        EXPECT_EQ(pack.currency, &diamonds);
        EXPECT_EQ(pack.amount, price);
        EXPECT_EQ(pack.discountPercent, percent);
        EXPECT_EQ(pack.guaranteedPulls, guaranteed);
    }
    for (const int pulls : {-1, 0, 2}) EXPECT_FALSE(PullPrice::OfPack(event, pulls)) << pulls;

    event.Cost = 2;
    EXPECT_EQ(PullPrice::CountClaims(event, 85), 40);
    EXPECT_EQ(PullPrice::CountClaims(event, 7), 3);
    EXPECT_EQ(PullPrice::CountClaims(event, 1), 0);
    EXPECT_EQ(PullPrice::OfClaim(event, 40)->amount, 80);
    EXPECT_EQ(PullPrice::OfClaim(event, 40)->currency, &token);
    for (const int pulls : {0, 41}) EXPECT_FALSE(PullPrice::OfClaim(event, pulls)) << pulls;

    event.Currency = &plain;
    EXPECT_FALSE(PullPrice::OfPack(event, 10));
    event.Cost = 0;
    EXPECT_FALSE(PullPrice::OfClaim(event, 1)) << "Nothing is free.";
}

}  // namespace
