/*
 * Feeds parameter rows to the MiscParams singleton as JSON text and checks the values, lists and
 * sums that its static getters return afterwards. The Load helper turns a plain object of keys and
 * values into the table's row form, and each load replaces the one before it, so a test sees its
 * own keys plus the defaults. Several cases check that missing, repeated or unreadable parameters
 * cost no more than themselves.
 */
#include "core/params/MiscParams.h"

#include <gmock/gmock.h>

#include "core/time/ServerClock.h"
#include "support/LogCapture.h"
#include "support/TextTables.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class MiscParamsTest : public testing::Test {
protected:
    static void Load(const JsonObject& values) {
        JsonArray rows;
        for (const auto& pair : values) rows.push_back({{"Parameter", pair.key()}, {"Value", pair.value()}});
        MiscParams::Instance().LoadText(WriteJson(rows));
    }

    TextTables cleanUp;
};

TEST_F(MiscParamsTest, DefaultsApplyOnceThereIsARow) {
    Load({{"TagCooldown", "7"}, {"TutorialLastBlock", "Fight4, Backstage4"}});
    EXPECT_EQ(MiscParams::TagCooldown(), 7);
    EXPECT_EQ(MiscParams::XPRatio(), 150);
    EXPECT_TRUE(MiscParams::AllowSocialConnect());
    EXPECT_THAT(MiscParams::FtueLastBlocks(), ElementsAre("Fight4", "Backstage4"));
    EXPECT_THAT(MiscParams::DefaultProfilePictures(), ElementsAre(""));
    EXPECT_THAT(MiscParams::ComboMultipliers(), ElementsAre(0.25f, 0.5f, 0.75f, 1));

    // Without a single row even the defaults are absent: numbers read as 0 and lists are empty.
    // Code that reads parameters before the table is loaded gets these values.
    Load({});
    EXPECT_EQ(MiscParams::XPRatio(), 0);
    EXPECT_THAT(MiscParams::ComboMultipliers(), ElementsAre());
}

TEST_F(MiscParamsTest, SeriesFollowTheirCountsAndStopAtGaps) {
    // clang-format off
    Load({{"CoinBucketSize1", 10}, {"CoinBucketValue1", 2}, {"CoinBucketSize3", 99}, {"CoinBucketValue3", 9},
          {"WrestlerRarityMax", 2}, {"ResurrectCost_2Star", 20}, {"ResurrectCost_3Star", 30},
          {"Difficulty_2_PVE_Daily", true}, {"MatchCombo2Multiplier", 0.5}, {"MatchCombo3Multiplier", 0.25},
          {"BuyMoveCount1", "0"}, {"BuyMoveCount4", "3"}, {"GrabBagUpSell_TP_Blue", 7},
          {"PowerMin_FromLevel_2Star", 1}, {"PowerMax_FromLevel_2Star", 2},
          {"PowerMin_FromMove_2Star", 3}, {"PowerMax_FromMove_2Star", 4}});
    // clang-format on
    EXPECT_THAT(MiscParams::CoinBuckets(), ElementsAre(CoinBucket{10, 2}));
    // WrestlerRarityMax sets the length, so the cost for 3 stars is dropped. The missing cost for
    // 1 star becomes the largest int, not 0, which would make it free.
    EXPECT_THAT(MiscParams::ResurrectCost(), ElementsAre(2147483647, 20));
    EXPECT_THAT(MiscParams::DifficultyAvailabilityPVEDaily(), ElementsAre(true, false, true));
    // The multipliers add up along the series: 0.5, then 0.5 + 0.25 = 0.75.
    EXPECT_THAT(MiscParams::ComboMultipliers(), ElementsAre(0.5f, 0.75f));
    // Unlike the coin buckets, which end at the missing number 2, this list passes over its gap
    // and keeps both 1 and 4.
    EXPECT_THAT(MiscParams::BuyMoveCounts(), ElementsAre(0, 3));
    EXPECT_EQ(MiscParams::GrabBagID_TP_Upsell()[2], "7");
    // Only 2 stars has its keys, so its range stands first. A position in this list is therefore
    // not always the rarity minus one.
    EXPECT_THAT(MiscParams::Power_RangeForMove(), ElementsAre(MinMaxVal{3, 4}));
}

TEST_F(MiscParamsTest, AnAmountSplitsIntoFlyingCoins) {
    using Pile = MiscParams::TravelCoin;
    Load({{"CoinBucketSize1", 100}, {"CoinBucketValue1", 10}, {"CoinBucketSize2", 1000}, {"CoinBucketValue2", 100}});
    EXPECT_EQ(MiscParams::GetTravelCoinCount(350), 12);
    // 2350 gives two coins of 1000 and three of 100. The last 50 is less than the smallest bucket
    // and is left out.
    EXPECT_THAT(MiscParams::GetTravelCoinCount2(2350), ElementsAre(Pile{2, 2, 1000}, Pile{3, 0.5f, 100}));
    // 500000 would need 500 coins of 1000, but a pile ends at 100, and the excess does not pass to
    // the smaller bucket.
    EXPECT_THAT(MiscParams::GetTravelCoinCount2(500000), ElementsAre(Pile{100, 2, 1000}));
    // A bucket of size 0 must not be divided by. The split falls back to one coin that carries the
    // whole amount.
    Load({{"CoinBucketSize1", 0}, {"CoinBucketValue1", 0}});
    EXPECT_EQ(MiscParams::GetTravelCoinCount(50), 0);
    EXPECT_THAT(MiscParams::GetTravelCoinCount2(50), ElementsAre(Pile{1, 0.5f, 50}));
}

TEST_F(MiscParamsTest, LookupsOutsideTheirListsStaySound) {
    Load({{"ResurrectCost_3Star", 100}, {"ResurrectCostIncrease_3Star", 50}});
    // 100 + 2 * 50 = 200.
    EXPECT_EQ(MiscParams::GetResurrectionCost(3, 2), 200);
    // These are a rarity below the list, one inside it without a cost, and one past its ten
    // default entries.
    for (const int rarity : {0, 2, 11}) EXPECT_EQ(MiscParams::GetResurrectionCost(rarity, 2), MiscParams::NotAvailable);
    EXPECT_EQ(MiscParams::GetMatchComboMultiplier(1), 1);
    EXPECT_EQ(MiscParams::GetMatchComboMultiplier(2), 1.25f);
    // Combos past the end use the last multiplier, here 1 + 1 = 2, while a combo of 1 gets no
    // bonus.
    EXPECT_EQ(MiscParams::GetMatchComboMultiplier(9), 2);
    EXPECT_EQ(MiscParams::GetTrainerSlotCount(1), 3);
    EXPECT_EQ(MiscParams::GetPlayerLevelForRequiredTrainerCount(2), 0);
}

TEST_F(MiscParamsTest, TicketDateIsADateOrTheNextSuchWeekday) {
    // The clock stays at this Wednesday noon while the Hold lives. Dates are read month first. One
    // that is not later than now moves on by whole weeks: 20 December goes to the 27th, to 3
    // January, which equals now, and so to the 10th. A weekday means its next occurrence, by name
    // or by number with Monday as 1. An unreadable text ends at midnight on the next Sunday.
    const Hold wednesday = QZUtils::HoldDeviceClock([] { return *QZUtils::TryParseDateTime("2024-01-03 12:00"); });
    const std::pair<const char*, const char*> cases[] = {
        {"3/1/2024 8:00", "2024-03-01T08:00:00Z"},    {"1/3/2024 12:00", "2024-01-10T12:00:00Z"},
        {"12/20/2023 12:00", "2024-01-10T12:00:00Z"}, {"Friday, 17:30", "2024-01-05T17:30:00Z"},
        {"1,6:00", "2024-01-08T06:00:00Z"},           {"Fryday, 17:30", "2024-01-07T00:00:00Z"}};
    for (const auto& [text, expected] : cases) {
        Load({{"TicketRestoreDate", text}});
        EXPECT_EQ(QZUtils::ToIsoText(MiscParams::FightCardTicketRestoreDate()), expected) << text;
    }
}

TEST_F(MiscParamsTest, BadRowIsReportedAndTheOthersHold) {
    const LogCapture log;
    // The rows are written out because an object passed to Load cannot hold the same key twice.
    // The first XPRatio wins, and the unreadable TagCooldown keeps its default.
    MiscParams::Instance().LoadText(R"([{"Parameter": "XPRatio", "Value": 1}, {"Parameter": "XPRatio", "Value": 2},
                                        {"Parameter": "TagCooldown", "Value": "soon"}])");
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("row 2: key \"XPRatio\""), HasSubstr("key \"TagCooldown\"")));
    EXPECT_EQ(MiscParams::XPRatio(), 1);
    EXPECT_EQ(MiscParams::TagCooldown(), 5);
}

TEST_F(MiscParamsTest, AnOddCountKeepsItsDefault) {
    const auto getCounts = [] {
        return std::array{MiscParams::ResurrectCost().size(), MiscParams::DifficultyAvailabilityPVEMain().size(),
                          MiscParams::TrainerSlotPlayerLevelRequirement().size()};
    };
    for (const int odd : {-1, INT_MAX}) {
        // A fresh capture for each odd value keeps the count at three errors, one for each of the
        // three refused maximums.
        const LogCapture log;
        Load({{"WrestlerRarityMax", odd}, {"DifficultyTypeMax", odd}, {"TrainerSlotsMax", odd}, {"XPRatio", 7}});
        EXPECT_THAT(getCounts(), ElementsAre(10, 3, 0));
        EXPECT_EQ(MiscParams::XPRatio(), 7);
        EXPECT_EQ(log.errors.size(), 3);
    }
}

TEST_F(MiscParamsTest, ARarityWithoutAllPowerKeysHasNoRange) {
    const LogCapture log;
    // clang-format off
    Load({{"PowerMin_FromLevel_1Star", 1}, {"PowerMax_FromLevel_1Star", 2},
          {"PowerMin_FromMove_1Star", 3}, {"PowerMax_FromMove_1Star", 4}, {"PowerMax_FromLevel_2Star", 100}});
    // clang-format on
    EXPECT_THAT(MiscParams::Power_RangeForCharacterLevel(), ElementsAre(MinMaxVal{1, 2}));
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("power keys")));
}

}  // namespace
