/*
 * Checks the tables and rolls behind the loot machines: which rewards a weight table contains, how
 * pulls are drawn from it, when events and previews run, and what an event features. The fixture
 * seeds the random numbers and loads one set of weights, in which each test picks the columns it
 * needs, and most tests add their own events. The times are measured against the clock in the
 * tables, which a test can move.
 */
#include "core/params/MiscParams.h"
#include "core/util/QelRandom.h"
#include "loot/rules/LootRolls.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GachaFeaturedItem.h"
#include "loot/tables/SSPreviewData.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/lineups/WrestlerLinksData.h"
#include "support/ItemTables.h"
#include "support/LogCapture.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::FieldsAre;
using testing::IsEmpty;
using testing::Pair;

class GachaTest : public testing::Test {
protected:
    GachaTest() {
        QelRandom::SetSeed(1);
        // Each column besides ItemID and Amount is a weight table of its own, and one ending in
        // _Priority ranks the rewards of the table it is named after. A weight may be written as
        // text, as in Coins.
        tables.Load<GachaWeightDataManager>(R"([
            {"ItemID": "SoftCurrency", "Amount": 100, "Mixed": 50, "Ranked": 1, "Coins": "1"},
            {"ItemID": "Pool", "Amount": 1, "Mixed": 40},
            {"ItemID": "Shard", "Amount": 5, "Mixed": 10, "Ranked": 9, "Ranked_Priority": 2, "Shards": 1, "Coins": 0},
            {"ItemID": "Snack", "Amount": 1, "Ranked": 5, "Ranked_Priority": 0}])");
    }

    /// The ids of the events, those of upcoming ones with a "?" and those of running ones with a "!".
    static std::vector<std::string> Describe(const std::vector<GachaEventStatus>& statuses) {
        std::vector<std::string> ids;
        for (const auto& [event, isActive, isLimited] : statuses)
            ids.push_back(event->ID + (!isActive ? "?" : isLimited ? "!" : ""));
        return ids;
    }

    ItemTables tables;
    const GachaWeightDataManager& weights = GachaWeightDataManager::Instance();
};

TEST_F(GachaTest, ATableListsItsItemsAndThenThoseOfItsPools) {
    const GachaWeightTable& mixed = *weights.GetData("Mixed");
    // Poster_oma and Skin come from Pool and stand behind the table's own items.
    EXPECT_THAT(DescribeRewards(mixed.AllPossibleRewards),
                ElementsAre("SoftCurrency:100", "Shard:5", "Poster_oma:1", "Skin:1"));
    // The rarest comes first: Shard with a weight of 10 before SoftCurrency with 50. The pool is
    // not among them.
    EXPECT_THAT(DescribeRewards(mixed.TopRewards), ElementsAre("Shard:5", "SoftCurrency:100"));
    // Here the priorities decide: Shard with 2 comes before Snack with 0, although Snack is rarer.
    // SoftCurrency has the smallest weight of all but no priority, and so is left out.
    EXPECT_THAT(DescribeRewards(weights.GetData("Ranked")->TopRewards), ElementsAre("Shard:5", "Snack:1"));
    EXPECT_FALSE(weights.ContainsKey("Ranked_Priority"));
    EXPECT_FALSE(GachaPoolDataManager::Instance().ContainsKey("NoPool"));
}

TEST_F(GachaTest, TheRarestRewardsIncludeAllThatTieAtTheCut) {
    GachaWeightTable table;
    // Amount and weight are the same number, so the texts below show the weights. A cut after two
    // falls on the weight 2, which two entries share, so three are returned.
    for (const int weight : {3, 2, 1, 2}) table.AddEntry("Tape", weight, weight, -1);
    EXPECT_THAT(DescribeRewards(table.GetTopRewards(2)), ElementsAre("Tape:1", "Tape:2", "Tape:2"));
    EXPECT_THAT(table.GetTopRewards(0), IsEmpty());
}

TEST_F(GachaTest, AnUnknownItemIsReportedAndNeverRolled) {
    // The capture has to exist before the table is loaded, since the error is reported while
    // loading.
    const LogCapture log;
    tables.Load<GachaWeightDataManager>(
        R"([{"ItemID": "Rope", "A": 1000, "B": 1}, {"ItemID": "Tape", "Amount": 1, "A": 1}])");
    EXPECT_THAT(log.errors, ElementsAre(R"(db_GachaWeights.json, row 1: unknown id "Rope")"));
    // Rope would take 1000 of 1001 parts if its weight still counted, so two rolls of Tape show
    // that it was dropped entirely. B is left without an item and C does not exist; both give
    // nothing.
    EXPECT_THAT(DescribeRewards(LootRolls::RollTable("A", 2)), ElementsAre("Tape:1", "Tape:1"));
    EXPECT_THAT(LootRolls::RollTable("B", 2), IsEmpty());
    EXPECT_THAT(LootRolls::RollTable("C", 2), IsEmpty());
}

TEST_F(GachaTest, RollsFollowTheWeightsThroughPools) {
    std::map<std::string, int> counts;
    for (const std::string& reward : DescribeRewards(LootRolls::RollTable("Mixed", 10000))) ++counts[reward];
    // The weights add up to 100, so 10000 rolls give SoftCurrency 5000 and Shard 1000. The pool's
    // 4000 are split three to one between Poster_oma and Skin. The margin of 150 is at least three
    // standard deviations, which are 50 for a chance of one half.
    const auto about = [](int count) { return testing::AllOf(testing::Gt(count - 150), testing::Lt(count + 150)); };
    // The map is sorted by key, so the order is fixed, and a fifth kind of reward would fail the
    // test.
    EXPECT_THAT(counts, ElementsAre(Pair("Poster_oma:1", about(3000)), Pair("Shard:5", about(1000)),
                                    Pair("Skin:1", about(1000)), Pair("SoftCurrency:100", about(5000))));
}

TEST_F(GachaTest, APackEndsWithItsGuaranteedPulls) {
    const auto& events = tables.Load<GachaEventDataManager>(R"([
        {"ID": "sure", "WeightsTable": "Coins", "GuaranteedDropWeightsTable": "Shards"}, {"ID": "plain", "WeightsTable": "Coins"}])");
    const auto roll = [&](const char* id, int pulls, int guaranteed) {
        return DescribeRewards(LootRolls::RollGacha(*events.GetData(id), pulls, guaranteed));
    };
    // The guaranteed pull comes last and replaces an ordinary one, so the pack still has two
    // rewards. More guaranteed pulls than pulls are cut down to the size of the pack, an event
    // without a guaranteed table uses its ordinary one, and a negative number gives nothing.
    EXPECT_THAT(roll("sure", 2, 1), ElementsAre("SoftCurrency:100", "Shard:5"));
    EXPECT_THAT(roll("sure", 1, 9), ElementsAre("Shard:5"));
    EXPECT_THAT(roll("plain", 1, 1), ElementsAre("SoftCurrency:100"));
    EXPECT_THAT(roll("sure", -1, 1), IsEmpty());
}

TEST_F(GachaTest, EventsAreListedByTheirTimeAndByTheTutorial) {
    tables.Load<MiscParams>(R"([{"Parameter": "SpecialQuestPreviewHours", "Value": 2}])");
    // The clock stands at 12:00 on 2024-06-01. The event "running" ends at that very minute and
    // still counts as active. The preview reaches two hours ahead, so "soon" at 13:30 is listed
    // and "later" at 14:01 is not, and the second row with the id "soon" adds no entry.
    const auto& events = tables.Load<GachaEventDataManager>(R"([
        {"ID": "VictoryGacha", "WeightsTable": "Coins", "Priority": 2},
        {"ID": "GachaBase_Premium_00", "WeightsTable": "Coins"},
        {"ID": "running", "WeightsTable": "Coins", "End": "2024-06-01 12:00", "Priority": "1"},
        {"ID": "chest", "WeightsTable": "Coins", "Start": "2020-01-01"}, {"ID": "without rewards"},
        {"ID": "soon", "WeightsTable": "Coins", "Start": "2024-06-01 13:30", "End": "2024-06-02", "Priority": 3},
        {"ID": "soon", "WeightsTable": "Coins", "Start": "2024-06-01 13:45"},
        {"ID": "later", "WeightsTable": "Coins", "Start": "2024-06-01 14:01", "End": "2024-06-02"}])");
    EXPECT_THAT(Describe(events.GetCurrentEvents(false)), ElementsAre("VictoryGacha", "GachaBase_Premium_00"));
    EXPECT_THAT(Describe(events.GetAvailableLootEvents(true, true)), ElementsAre("VictoryGacha"));
    const std::vector<GachaEventStatus> listed = events.GetAvailableLootEvents(true, false);
    // Lower priorities come first: 1, 2, 3.
    ASSERT_THAT(Describe(listed), ElementsAre("running!", "VictoryGacha", "soon?"));

    // Before the start the time left runs to the start, from 12:00 to 13:30. At 23:00 the same
    // status counts down to the end at midnight, so the clock decides and not the flag stored in
    // it. After the end it is 0, not negative.
    EXPECT_EQ(events.GetEventGachaTimeLeft(listed[2]), 90 * 60);
    tables.now += 11h;
    EXPECT_EQ(events.GetEventGachaTimeLeft(listed[2]), 60 * 60);
    EXPECT_EQ(events.GetEventGachaTimeLeft(listed[0]), 0);
}

TEST_F(GachaTest, AWeeklyEventAlwaysHasItsNextEndAhead) {
    const auto& events = tables.Load<GachaEventDataManager>(R"([
        {"ID": "weekend", "Start": "2020-01-03 18:00", "End": "2020-01-06 06:00", "RepeatsWeekly": true}])");
    const auto describe = [&](const char* time) {
        tables.now = QZUtils::ParseDateTime(time, zeroDateTime);
        // The status claims to be active each time, so the results must come from the clock. The
        // seconds are turned into hours for comparison.
        const GachaEventStatus status{events.GetData("weekend"), true, true};
        const bool isActive = events.IsEventActive(status.Event);
        return std::pair(isActive, events.GetEventGachaTimeLeft(status) / 3600);
    };
    // The event runs from Friday 18:00 to Monday 06:00. On Friday at 17:00 one hour is left until
    // the start, on Saturday at 06:00 48 until the end, and on Monday at 07:00 it is 107 until the
    // next Friday.
    EXPECT_THAT(describe("2024-06-07 17:00"), Pair(false, 1));
    EXPECT_THAT(describe("2024-06-08 06:00"), Pair(true, 48));
    EXPECT_THAT(describe("2024-06-10 07:00"), Pair(false, 107));
    EXPECT_THAT(describe("2019-12-20 18:00"), Pair(false, 14 * 24)) << "It does not run before its first start.";
    EXPECT_THAT(describe("2024-06-01 06:00"), Pair(true, 48)) << "The server's clock may be put back.";
}

TEST_F(GachaTest, ASuperstarIsFoundInTheFirstEventThatGivesHisPosterOrShards) {
    const auto& events = tables.Load<GachaEventDataManager>(R"([
        {"ID": "mixed", "WeightsTable": "Mixed", "Priority": 2, "Currency": "Tape", "Cost": 3},
        {"ID": "shards", "WeightsTable": "Shards", "Priority": 1, "Currency": "Tape"}, {"ID": "empty"}])");
    // The event "shards" has the lower priority number and so is searched first, which is why
    // SS_yeti is found there although "mixed" gives his shards too.
    EXPECT_THAT(events.GetAvailableCharacterListInLoot(true),
                testing::UnorderedElementsAre(Pair("SS_oma", "mixed"), Pair("SS_yeti", "shards")));
    EXPECT_TRUE(events.GetData("mixed")->ContainsSkin("Skin"));
    // Shard is in the table but is not a skin. An event without a weight table contains nothing.
    EXPECT_FALSE(events.GetData("mixed")->ContainsSkin("Shard"));
    EXPECT_FALSE(events.GetData("empty")->ContainsItemID("Shard"));

    // Stands for a player who holds seven of every currency. At a cost of 3 that pays for two
    // pulls, and an event without a cost counts as none instead of dividing by zero.
    const auto seven = [](std::string_view) { return 7; };
    EXPECT_EQ(events.GetFreeLootCount({events.GetData("mixed")}, seven), 2);
    EXPECT_EQ(events.GetFreeLootCount({events.GetData("shards")}, seven), 0);
}

TEST_F(GachaTest, AFeaturedItemHasItsFeatures) {
    tables.Load<EraAndStableDataManager>(
        R"([{"ID": "Era_Neon", "LogoTexture": "neon"}, {"ID": "Era_Old", "LogoTexture": "old"}])");
    tables.Load<WrestlerLinksDataManager>(R"([{"ID": "1", "Link": "Era_Neon", "SS1": "SS_oma"}])");
    const GachaEventData& event = *tables
                                       .Load<GachaEventDataManager>(R"([{"ID": "A", "FeaturedItem_IDs":
        "Tape;;Poster_oma,MOVE:2,TRAINER_SKILL:x,GEM,GEM:Red,SS_LINK:Era_Neon,SS_LINK:Era_Old,TITLE "}])")
                                       .GetData(0);
    using enum FeatureType;
    constexpr GemType none = GemType::None;
    // Index 1 is the poster, so the empty piece between the semicolons does not count as an item.
    // A value that is not a number becomes 0, a GEM without a colour is None, and the space behind
    // TITLE is ignored. Era_Old has a logo as well, but no link joins it to SS_oma, so its text
    // stays empty.
    EXPECT_THAT(event.GetFeaturedItem(1)->feature_list,
                ElementsAre(FieldsAre(MOVE, 2, 300, "", none), FieldsAre(TRAINER_SKILL, 0, 0, "", none),
                            FieldsAre(GEM, 0, 300, "", GemType::Red), FieldsAre(SS_LINK, 0, 300, "neon", none),
                            FieldsAre(SS_LINK, 0, 300, "", none), FieldsAre(TITLE, 0, 300, "", none)));
    EXPECT_FALSE(event.GetFeaturedItem(2));
}

TEST_F(GachaTest, PreviewsAreActiveStrictlyInsideTheirWindow) {
    const auto& previews = tables.Load<SSPreviewDataManager>(R"([
        {"ID": "plain"}, {"ID": "both", "StartTime": "2024-01-01", "EndTime": "2025-01-01"},
        {"ID": "starting", "SetID": "defaultset", "StartTime": "2024-06-01 12:00", "EndTime": "2025-01-01"}])");
    // "starting" begins exactly at the clock's time and is not active yet. "plain" has no window
    // and is never active, but serves as a default, while "both" is in both lists.
    EXPECT_THAT(previews.GetActivePreviewData(), ElementsAre(previews.GetData("both")));
    EXPECT_THAT(previews.GetDefaultPreviewData(), ElementsAre(previews.GetData("plain"), previews.GetData("both")));
}

}  // namespace
