#include "profile/save/SaveQueue.h"

#include <gtest/gtest.h>

namespace {

class SaveQueueTest : public testing::Test {
protected:
    std::vector<Completion> sent;
    SaveQueue queue{[this](bool, Completion stored) { sent.push_back(stored); }};
};

TEST_F(SaveQueueTest, SavesOfTheSameSecondAreOne) {
    for (const double now : {10.0, 10.4, 10.9}) {
        queue.MarkDirty(now);
        queue.Update(now);
    }
    EXPECT_TRUE(sent.empty());
    queue.Update(11);
    ASSERT_EQ(sent.size(), 1);
    sent[0].Done();
    queue.Update(20);
    EXPECT_EQ(sent.size(), 1);
    EXPECT_FALSE(queue.IsBusy());
}

TEST_F(SaveQueueTest, AChangeDuringASaveWaitsForTheNextOne) {
    queue.MarkDirty(0);
    queue.Update(1);
    std::optional<Outcome> heard;
    queue.SaveAndWait(1.5, Completion([&](Outcome outcome) { heard = outcome; }));
    queue.Update(30);
    ASSERT_EQ(sent.size(), 1);

    sent[0].Done();
    EXPECT_FALSE(heard) << "The first save was written before the change";
    queue.Update(30);
    ASSERT_EQ(sent.size(), 2);
    sent[1].Done();
    EXPECT_EQ(heard, Outcome::Done);
}

TEST_F(SaveQueueTest, AFailedSaveIsToldAndTriedAgainLessAndLessOften) {
    std::optional<Outcome> heard;
    queue.SaveAndWait(0, Completion([&](Outcome outcome) { heard = outcome; }));
    std::vector<int> times;
    for (int now = 0; now < 100; ++now) {
        queue.Update(now);
        if (!sent.back().IsPending()) continue;
        times.push_back(now);
        sent.back().Fail();
    }
    EXPECT_EQ(heard, Outcome::Failed);
    EXPECT_EQ(times, (std::vector{0, 1, 3, 7, 15, 31, 61, 91}));
}

}  // namespace
