#include <gmock/gmock.h>

#include "inventory/tables/BoostData.h"
#include "modes/events/rules/BoostEventCalendar.h"
#include "net/protocol/CalendarRecords.h"
#include "support/TextTables.h"

using testing::ElementsAre;
using testing::FloatEq;
using testing::FloatNear;
using testing::IsEmpty;
using testing::Pair;

namespace {

using namespace BoostEventCalendar;

constexpr int hour = 3600;

CalendarEventRecord MakeRecord(std::string eventId, int startHour, int hours, std::string type = "boost") {
    return {eventId + std::to_string(startHour), eventId, type, startHour * hour, hours * hour};
}

DateTime AtHour(float hours) {
    return DateTime(std::chrono::milliseconds(static_cast<int64_t>(hours * hour * 1000)));
}

class EventCalendarTest : public testing::Test {
protected:
    /// A slice reads as its hour and its events: "5 A B".
    std::vector<std::string> ListSlices(float start, float end) const {
        std::vector<std::string> slices;
        for (const auto& slice : calendar.GetTimeSlices(AtHour(start), AtHour(end))) {
            std::string& text = slices.emplace_back(fmt::format("{}", QZUtils::EpochTime(slice.start) / hour));
            for (const EventCalendar::Event* event : slice.events) text += " " + event->eventID;
        }
        return slices;
    }

    EventCalendar calendar;
};

TEST_F(EventCalendarTest, ASpanIsCutWhereWhatIsOnChanges) {
    calendar.Populate(std::vector{MakeRecord("A", 2, 4), MakeRecord("B", 4, 2)});
    EXPECT_THAT(ListSlices(3, 9), ElementsAre("3 A", "4 A B", "6", "9"));
    EXPECT_THAT(ListSlices(0, 5), ElementsAre("0", "2 A", "4 A B", "5"));
    EXPECT_THAT(ListSlices(7, 9), ElementsAre("7", "9"));
    calendar.Populate({});
    EXPECT_THAT(ListSlices(0, 1), ElementsAre("0", "1"));
}

TEST_F(EventCalendarTest, ASingleEventTakesThePlaceOfTheOneWithItsId) {
    calendar.Populate(std::vector{MakeRecord("A", 2, 4), MakeRecord("B", 4, 2)});
    EventCalendar::Event event = calendar.events[0];
    event.duration = std::chrono::hours(7);
    EXPECT_TRUE(calendar.UpdateEvent(event));
    EXPECT_EQ(calendar.events[0].duration, event.duration);
    event.duration = {};
    EXPECT_TRUE(calendar.UpdateEvent(event));
    EXPECT_FALSE(calendar.UpdateEvent(event));
    EXPECT_EQ(calendar.events.size(), 1u);
    event.duration = std::chrono::hours(1);
    EXPECT_FALSE(calendar.UpdateEvent(event));
    EXPECT_EQ(calendar.events.back().eventID, "A");
}

TEST_F(EventCalendarTest, AnEventRunsFromItsStartUntilJustBeforeItsEnd) {
    calendar.Populate(std::vector{MakeRecord("A", 2, 1), MakeRecord("B", 2, 0)});
    EXPECT_THAT(calendar.GetActiveEvents(AtHour(2)), ElementsAre(calendar.FindEvent("A")));
    EXPECT_THAT(calendar.GetActiveEvents(AtHour(3)), IsEmpty());
    EXPECT_EQ(calendar.events[0].GetRemainingTime(AtHour(2) + std::chrono::milliseconds(10'700)), hour - 10);
    EXPECT_EQ(calendar.events[0].GetRemainingTime(AtHour(1)), 0);

    calendar.Populate(std::vector{MakeRecord("A", 0, 1), MakeRecord("A", 2, 1), MakeRecord("A", 2, 2)});
    EXPECT_EQ(calendar.GetRemainingTime("A", AtHour(2)), 2 * hour) << "An older run may still be listed.";
}

class BoostEventCalendarTest : public EventCalendarTest {
protected:
    BoostEventCalendarTest() {
        BoostDataManager::Instance().LoadText(R"([
            {"ID": "Half", "BuffType": "Health_Perc", "BoostResultValue1": "50", "BoostResultValue2": "coins"},
            {"ID": "Full", "BuffType": "Health_Perc", "BoostResultValue1": "100", "BoostResultValue2": "Coins, gems"},
            {"ID": "Few", "BuffType": "Move_Charge_Abs", "BoostResultValue1": "2.7"},
            {"ID": "More", "BuffType": "Move_Charge_Abs", "BoostResultValue1": "3.9"}])");
    }

    TextTables tables;
};

TEST_F(BoostEventCalendarTest, ABoostCountsForTheTimeInWhichItRuns) {
    constexpr BuffEffectType effect = BuffEffectType::Health;
    calendar.Populate(std::vector{MakeRecord("Half", 5, 9)});
    EXPECT_FLOAT_EQ(GetBoostMultiplier(calendar, effect, AtHour(0), AtHour(10)), 1.25f);
    EXPECT_EQ(GetBoostMultiplier(calendar, effect, AtHour(6), AtHour(6)), 1);
    EXPECT_EQ(GetBoostMultiplier(calendar, BuffEffectType::Charge, AtHour(0), AtHour(10)), 1);
    EXPECT_THAT(GetBoostMultipliers(calendar, effect, AtHour(0), AtHour(10)),
                ElementsAre(Pair("coins", FloatEq(1.25f))));
    EXPECT_EQ(GetBoostedEndDT(calendar, effect, AtHour(6), AtHour(9)), AtHour(8));
    EXPECT_EQ(GetBoostedEndDT(calendar, effect, AtHour(0), AtHour(4)), AtHour(4));
    EXPECT_THAT(GetBoostedAmount(calendar, effect, AtHour(0), AtHour(10), 1, 0), FloatNear(12.5f * hour, 1));
    EXPECT_EQ(GetBoostedAmount(calendar, effect, AtHour(0), AtHour(10), 1, 100), 100);
}

TEST_F(BoostEventCalendarTest, BoostsThatRunTogetherAddUp) {
    calendar.Populate(std::vector{MakeRecord("Half", 0, 2), MakeRecord("Full", 0, 2), MakeRecord("Few", 0, 2),
                                  MakeRecord("More", 0, 2), MakeRecord("Full", 0, 2, "other")});
    EXPECT_THAT(GetActiveBoostMultipliers(calendar, BuffEffectType::Health, AtHour(1)),
                ElementsAre(Pair("coins", FloatEq(2.5f)), Pair("gems", FloatEq(2))));
    EXPECT_FLOAT_EQ(GetActiveBoostMultiplier(calendar, BuffEffectType::Health, AtHour(1), "GEMS"), 2);
    EXPECT_EQ(GetActiveBoostAbsolute(calendar, BuffEffectType::Charge, AtHour(1)), 2 + 3);
    EXPECT_TRUE(IsBoostActive(calendar, "Full", AtHour(1)));
    EXPECT_FALSE(IsBoostActive(calendar, "full", AtHour(1)));
    EXPECT_FALSE(IsBoostActive(calendar, "Full", AtHour(2)));
}

}  // namespace
