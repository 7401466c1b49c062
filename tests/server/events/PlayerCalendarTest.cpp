#include "net/protocol/CalendarRecords.h"
#include "server/HandlerTest.h"

namespace {

class PlayerCalendarTest : public HandlerTest {
protected:
    /// Of the calendar's first event, in seconds; 0 without any.
    int GetDuration() {
        const std::vector<CalendarEventRecord> events = Ask(GetEventCalendarRequest{}).events;
        return events.empty() ? 0 : events[0].duration;
    }
};

TEST_F(PlayerCalendarTest, ADeveloperExtendsABoostAndTakesItAway) {
    const DebugExtendEventRequest extend{.eventId = "Boost_Pep", .eventType = "boost", .duration = 600};
    EXPECT_EQ(Post(extend).GetErrorCode(), 0);
    EXPECT_EQ(Post(extend).GetErrorCode(), 0);
    EXPECT_EQ(GetDuration(), 1200);
    now -= std::chrono::hours(9000);
    EXPECT_EQ(GetDuration(), 1200);
    now += std::chrono::minutes(20);
    EXPECT_EQ(GetDuration(), 0) << "The clock was ahead.";
    EXPECT_EQ(Post(extend).GetErrorCode(), 0);
    EXPECT_EQ(Post(DebugRemoveEventRequest{"Boost_Pep"}).GetErrorCode(), 0);
    EXPECT_EQ(GetDuration(), 0);
    EXPECT_EQ(Post(DebugExtendEventRequest{"Boost_None", "boost", 600}).GetErrorCode(), ErrorCode::UnknownId);
}

}  // namespace
