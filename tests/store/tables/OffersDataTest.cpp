#include "store/tables/OffersData.h"

#include <gmock/gmock.h>

#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "core/time/ServerClock.h"
#include "store/tables/StoreData.h"

using namespace std::chrono_literals;

namespace {

class OffersDataTest : public testing::Test {
protected:
    static void SetUpTestSuite() { Tables::LoadAll(ContentFolder::Demo()); }

    OffersData Read(std::string fields) const {
        fields = ReplaceAll(fields, "TEN_MINUTES_AGO", std::to_string(QZUtils::EpochTime() - 600));
        OffersData offer;
        offer.Populate(ParseJsonOrThrow("{" + fields + "}").as_object());
        return offer;
    }

    /// It is a Monday.
    DateTime now = std::chrono::sys_days(std::chrono::year(2030) / 1 / 7) + 11h;
    Hold clock = QZUtils::HoldDeviceClock([this] { return now; });
};

TEST_F(OffersDataTest, StockWindowTimerAndSegmentDecideWhetherItRuns) {
    struct Case {
        const char* fields;
        bool isListed;
        bool isActive;
    };
    const Case cases[] = {{R"("StockQuantity": 1)", true, true},
                          {R"("StockQuantity": 1)", false, false},
                          {R"("StockQuantity": 0)", true, false},
                          {R"("OfferType": "seasonstore")", true, true},
                          {R"("StockQuantity": 1, "EndDate": "2030-01-07T10:59:59Z")", true, false},
                          {R"("StockQuantity": 1, "StartDate": "2030-01-08T00:00:00Z")", true, false},
                          {R"("StockQuantity": 1, "EndDate": "2020-01-01T00:00:00Z",
            "schedules": [["2029-12-31T10:00:00Z", "2029-12-31T12:00:00Z", true]])",
                           true, true},
                          {R"("StockQuantity": 1, "Duration": 60, "SeenTime": TEN_MINUTES_AGO)", false, true},
                          {R"("StockQuantity": 1, "Duration": 9, "SeenTime": TEN_MINUTES_AGO)", true, false},
                          {R"("Magnet": true, "Duration": 60, "SeenTime": TEN_MINUTES_AGO)", false, true},
                          {R"("Magnet": true, "Duration": 60)", true, false}};
    for (const Case& c : cases) EXPECT_EQ(Read(c.fields).IsActive(c.isListed), c.isActive) << c.fields;
}

TEST_F(OffersDataTest, ASeenOfferSinksAndCountsDownItsOwnTimer) {
    const OffersData seen =
        Read(R"("Priority": 5, "Duration": 60, "SeenTime": TEN_MINUTES_AGO, "EndDate": "2031-01-01T00:00:00Z")");
    EXPECT_EQ(seen.Priority(), 105);
    EXPECT_EQ(seen.GetTimeLeftInSec(), 50 * 60);
    const OffersData ending = Read(R"("Duration": 60, "SeenTime": TEN_MINUTES_AGO, "EndDate": "2030-01-07T11:20:00Z")");
    EXPECT_EQ(ending.GetTimeLeftInSec(), 20 * 60) << "The timer cannot outlast the offer";
    EXPECT_EQ(Read(R"("SeenTime": TEN_MINUTES_AGO)").Priority(), OffersData::lowestPriority);
}

TEST_F(OffersDataTest, ABankIsNotSoldAfterItsEnd) {
    const OffersData bank = Read(R"("OfferType": "PiggyBank", "StockQuantity": 1, "OfferExpiresSecondsFromNow": 60)");
    EXPECT_EQ(bank.GetTimeLeftInSec(), 60);
    EXPECT_TRUE(bank.GetStartEndTime() && bank.IsActive(true));
    now += 60s;
    EXPECT_FALSE(bank.GetStartEndTime() || bank.IsActive(true));
}

TEST_F(OffersDataTest, BonusesStandForThePackageAndEndAtTheFirstGap) {
    const auto goodsOf = [this](std::string fields) {
        std::vector<std::string> goods;
        for (const RewardEntry& item : Read(R"("HardCurrencyPackageID": "Diamonds_80", )" + fields).GetGoods())
            goods.push_back(fmt::format("{}:{}", item.GetItemID(), item.Amount));
        return goods;
    };
    EXPECT_THAT(goodsOf(R"("Gifts": {"HealthPack": 2, "Nothing": 1})"),
                testing::ElementsAre("HardCurrency:80", "HealthPack:2"));
    EXPECT_THAT(goodsOf(R"("Bonus1": "Nothing:1", "Bonus2": "SoftCurrency:5", "Bonus4": "HealthPack:1")"),
                testing::ElementsAre("SoftCurrency:5"));
}

}  // namespace
