#include <gmock/gmock.h>

#include "core/time/RecurrentSchedule.h"
#include "core/time/ServerClock.h"

using namespace QZUtils;
using namespace std::chrono_literals;

namespace {

DateTime At(std::string_view text) {
    return TryParseDateTime(text).value();
}

class TimeTest : public testing::Test {
protected:
    DateTime now = At("2024-01-01 09:00");  // a Monday
    Hold deviceClock = HoldDeviceClock([this] { return now; });
};

TEST_F(TimeTest, DatesAreReadAsUtc) {
    for (const char* text :
         {"2020-01-31T18:00:00", "2020-01-31 18:00", " 2020-01-31T18:00:00.000Z ", "2020-01-31T20:00:00+02:00",
          "2020-01-31T12:30:00-0530", "1/31/2020 18:00:00", "01/31/20 6:00 PM", "01-31-20 18:00",
          "January 31, 2020 6:00:00 pm", "Fri, 31 Jan 2020 18:00:00 GMT"}) {
        EXPECT_EQ(ToIsoText(ParseDateTime(text, {})), "2020-01-31T18:00:00Z") << text;
    }
    EXPECT_EQ(At("12:15 AM"), At("2024-01-01") + 15min);
    EXPECT_EQ(At("1970-01-01T00:00:01.2509Z"), DateTime(1250ms));
    for (const char* text : {"", "soon", "31/01/2020", "2/30/2020", "2020-01-31T25:00", "2020-01-31 x", "5", "Z"}) {
        EXPECT_FALSE(TryParseDateTime(text)) << text;
    }
    EXPECT_FALSE(LoadDateTimeOrNull({{"k", "0001-01-01T00:00:00"}}, "k"));
}

TEST_F(TimeTest, TimeSpans) {
    EXPECT_EQ(TryParseTimeSpan("17:30"), 17h + 30min);
    EXPECT_EQ(TryParseTimeSpan("-2.01:00:03.5"), -(49h + 3500ms));
    for (const char* text : {"", "24:00", "1:60", "x.1:00", "1:00 x"}) EXPECT_FALSE(TryParseTimeSpan(text)) << text;
}

TEST_F(TimeTest, EpochConversionsGuardTheirRange) {
    EXPECT_EQ(EpochTime(EpochToDateTime(5'000'000'000)), 5'000'000'000);
    EXPECT_EQ(EpochTime(DateTime(-1500ms)), -1);
    EXPECT_EQ(EpochTimeMillisToUTC(INT64_MAX), zeroDateTime);
    EXPECT_ANY_THROW(EpochToDateTime(INT64_MAX));
    EXPECT_ANY_THROW(ServerTimestamp(INT64_MIN));
}

TEST_F(TimeTest, ServerOffsetIgnoresCorrectionsUpToASecond) {
    const std::pair<TimeSpan, TimeSpan> steps[] = {{10s, 10s}, {11s, 10s}, {11500ms, 11500ms}, {8900ms, 8900ms}};
    for (const auto& [ahead, offset] : steps) {
        UpdateServerTime(now + ahead);
        now += 1h;
        EXPECT_EQ(ServerTimeUtc(), now + offset);
    }
}

TEST_F(TimeTest, NextWeekdayIsNeverToday) {
    EXPECT_EQ(ServerTimeNextDate(std::chrono::Monday, 17, 0), At("2024-01-08 17:00"));
    EXPECT_EQ(ServerTimeNextDate(std::chrono::Tuesday, 1, 5), At("2024-01-02 01:05"));
}

TEST_F(TimeTest, DailyWindows) {
    const RecurrentSchedule schedule{At("1/1/2024 10:00"), 2, Recurrence::daily, At("1/5/2024 11:00")};
    const auto window = [&](int day) -> std::optional<TimeWindow> {
        if (day == 0) return std::nullopt;
        const DateTime start = schedule.startTime + (day - 1) * 24h;
        return TimeWindow{start, start + 2h};
    };
    const struct {
        const char* time;
        int openDay;
        int nextDay;
    } cases[] = {{"1/1/2024 9:00", 0, 1},  {"1/1/2024 12:00", 1, 2}, {"1/1/2024 12:00:00.001", 0, 2},
                 {"1/5/2024 10:30", 5, 6}, {"1/5/2024 11:30", 5, 6}, {"1/5/2024 13:00", 0, 0},
                 {"1/6/2024 11:00", 0, 0}};
    for (const auto& [time, openDay, nextDay] : cases) {
        EXPECT_EQ(schedule.InRecurrentTimeWindow(At(time)), window(openDay)) << time;
        EXPECT_EQ(schedule.GetNextRecurrentTimeWindow(At(time)), window(nextDay)) << time;
    }
}

TEST_F(TimeTest, OtherSchedules) {
    const RecurrentSchedule once{now, 0, std::nullopt, now + 48h};
    EXPECT_EQ(once.InRecurrentTimeWindow(now + 24h), TimeWindow(now, now + 48h));
    EXPECT_EQ(once.GetNextRecurrentTimeWindow(now - 1h), TimeWindow(now, now + 48h));
    EXPECT_FALSE(once.InRecurrentTimeWindow(now + 49h) || once.GetNextRecurrentTimeWindow(now));

    const RecurrentSchedule monthly{At("1/31/2023"), 1, LoadRecurrence({{"k", "monthly"}}, "k")};
    EXPECT_EQ(monthly.GetNextRecurrentTimeWindow(At("3/1/2023"))->start, At("3/28/2023"));

    const RecurrentSchedule secondly{now, 0, Recurrence::secondly};
    EXPECT_TRUE(secondly.InRecurrentTimeWindow(now + 9999s));
    EXPECT_FALSE(secondly.InRecurrentTimeWindow(now + 10000s));
}

}  // namespace
