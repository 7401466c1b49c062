#include "modes/events/rules/EventCalendar.h"
#include "net/protocol/CalendarRecords.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "server/HandlerTest.h"

namespace {

class DailyRewardTest : public HandlerTest {
protected:
    /// Returns the day count, and -1 if no reward is due.
    int AskForDay(int openedDay = -1) {
        const JsonArray answer = Ask(GetDailyRewardsRequest{openedDay}).dayAndRewards;
        return answer.size() > 1 ? answer[0].to_number<int>() : -1;
    }
    int CountCoins() { return Ask(GetAllCurrencyRequest{}).amounts["SoftCurrency"]; }
};

TEST_F(DailyRewardTest, IsPaidOnceADayAndToldUntilItHasBeenOpened) {
    const int coins = CountCoins();
    EXPECT_EQ(AskForDay(), 0);
    EXPECT_EQ(CountCoins(), coins + 500);
    EXPECT_TRUE(Post(GetDailyRewardsRequest{0}).Find(InventoryUpdateMessage::type))
        << "Day 0 may be that of last week.";
    const Envelope again = Post(GetDailyRewardsRequest{-1});
    EXPECT_EQ(again.Read<GetDailyRewardsRequest::Reply>().dayAndRewards.size(), 2u)
        << "The player may never have seen the first answer.";
    EXPECT_EQ(WriteJson(again.Read<InventoryUpdateMessage>().update),
              fmt::format(R"({{"Currency":{{"SoftCurrency":{}}}}})", coins + 500));
    EXPECT_EQ(AskForDay(0), -1);
    EXPECT_EQ(CountCoins(), coins + 500);
}

TEST_F(DailyRewardTest, GrowsWithTheDaysInARowAndBeginsAnewAfterAGap) {
    for (int day = 0; day < 14; ++day, now += std::chrono::days(1)) EXPECT_EQ(AskForDay(day - 1), day);
    EXPECT_EQ(AskForDay(13), 7) << "The last week repeats.";
    now += std::chrono::days(2);
    EXPECT_EQ(AskForDay(7), 0);
}

TEST_F(DailyRewardTest, AWonBoostIsOnTheCalendarUntilItEnds) {
    const auto listBoosts = [this] {
        EventCalendar calendar;
        calendar.Populate(Ask(GetEventCalendarRequest{}).events);
        return calendar;
    };
    Give("Boost_InfiniteHearts", 60);
    Give("Boost_InfiniteHearts", 30);
    const EventCalendar calendar = listBoosts();
    ASSERT_EQ(calendar.GetActiveEvents(now, "boost").size(), 1u);
    EXPECT_EQ(calendar.events[0].GetRemainingTime(now), 90);
    now += std::chrono::seconds(90);
    EXPECT_TRUE(listBoosts().events.empty());
}

}  // namespace
