#include "mail/rules/ReminderQueue.h"

#include <gmock/gmock.h>

namespace {

std::vector<int64_t> ThinOut(std::vector<int64_t> times) {
    std::vector<Reminder> reminders;
    for (const int64_t time : times) reminders.push_back({time, "A reminder"});
    times.clear();
    for (const Reminder& reminder : ReminderQueue::ThinOut(std::move(reminders)))
        times.push_back(reminder.secondsFromNow);
    return times;
}

TEST(ReminderQueueTest, NoReminderComesTooSoonAfterAnother) {
    const std::pair<std::vector<int64_t>, std::vector<int64_t>> cases[] = {
        {{}, {}},
        {{3800, 3600}, {3600}},
        {{3902, 3600}, {3600, 3902}},
        {{0, 200, 400}, {0, 400}},
    };
    for (const auto& [times, kept] : cases) EXPECT_EQ(ThinOut(times), kept);
}

// Those that are dropped count against the limit too, because the system would have been asked for them.
TEST(ReminderQueueTest, OnlyTheEarliestAreConsidered) {
    std::vector<int64_t> times;
    for (int i = 0; i < 70; ++i) times.push_back(i * 200);
    EXPECT_EQ(ThinOut(times).size(), 32U);
    EXPECT_EQ(ThinOut(times).back(), 62 * 200);
}

}  // namespace
