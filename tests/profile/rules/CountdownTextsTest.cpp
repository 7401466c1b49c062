#include "profile/rules/CountdownTexts.h"

#include <gtest/gtest.h>

#include "core/util/Strings.h"

namespace {

using namespace CountdownTexts;

/// No texts are loaded here, so a unit shows as its key.
std::string Shorten(std::string text) {
    for (const auto& [key, unit] : {std::pair{"DAY", "d"}, {"HR", "h"}, {"MIN", "m"}, {"SEC", "s"}}) {
        text = ReplaceAll(text, std::string("!!") + key + "_ABBREV", unit);
    }
    return text;
}

TEST(CountdownTextsTest, EachFormPicksItsUnitsAndPadding) {
    const struct {
        int seconds;
        const char *season, *clock, *healthPack, *boost, *narrow;
    } cases[] = {
        {-5, "00s", "0:00:00", "0:00", "00s", "00s"},
        {59, "59s", "0:00:59", "0:59", "59s", "59s"},
        {61, "1m 01s", "0:01:01", "1:01", "1m 01s", "1m"},
        {3600, "1h 0m", "1:00:00", "1:00", "1h 00m", "1h"},
        {3900, "1h 5m", "1:05:00", "1:05", "1h 05m", "1h"},
        {86460, "1d 01m", "24:01:00", "1d:00", "24h 01m", "24h"},
        {90061, "1d 01h", "25:01:01", "1d:01", "25h 01m", "25h"},
        {359999, "4d 03h", "99:59:59", "4d:03", "99h 59m", "99h"},
        {360000, "4d 04h", "100:00:00", "4d:04", "99h 59m+", "99h+"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.seconds);
        EXPECT_EQ(Shorten(BuildSeasonDaysString(c.seconds)), c.season);
        EXPECT_EQ(BuildTimerString2(c.seconds), c.clock);
        EXPECT_EQ(Shorten(BuildTimerStringForHealthPack(c.seconds)), c.healthPack);
        EXPECT_EQ(Shorten(BuildBoostTimeLeftString(c.seconds)), c.boost);
        EXPECT_EQ(Shorten(BuildBoostNarrowTimeLeftString(c.seconds)), c.narrow);
    }
}

}  // namespace
