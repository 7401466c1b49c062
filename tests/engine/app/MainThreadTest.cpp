/*
 * Posts actions and routines to the main thread and runs frames to see when they are carried out.
 * The test itself is the main thread, so nothing posted from elsewhere runs until it runs a frame.
 */
#include "engine/app/MainThread.h"

#include <atomic>
#include <thread>

#include "support/LogCapture.h"
#include "support/SceneTest.h"

using testing::ElementsAre;

namespace {

using MainThreadTest = SceneTest;

TEST_F(MainThreadTest, RunsInOrderAndLeavesLaterPostsForTheNextFrame) {
    std::vector<int> order;
    MainThread::Call([&] {
        order.push_back(1);
        MainThread::Call([&] { order.push_back(3); });
    });
    MainThread::Call([&] { order.push_back(2); });
    // Called on the main thread it runs at once, ahead of what is queued; waiting for a frame here
    // would never end.
    MainThread::CallAndBlock([&] { order.push_back(0); });

    RunFrames(1);
    EXPECT_THAT(order, ElementsAre(0, 1, 2));
    RunFrames(1);
    EXPECT_THAT(order, ElementsAre(0, 1, 2, 3));
}

TEST_F(MainThreadTest, BlockedCallerIsReleasedEvenIfItsActionThrows) {
    const LogCapture log;
    std::thread::id ranOn;
    std::atomic<bool> released = false;
    // Declared after the values it writes, so it is joined before they go.
    const std::jthread caller([&] {
        MainThread::CallAndBlock([&] {
            ranOn = std::this_thread::get_id();
            Throw("broken");
        });
        // Reached only if the call returns normally: the exception is logged on the main thread
        // and not thrown again here, where it would end the program.
        released = true;
    });
    while (!released) RunFrames(1);

    EXPECT_EQ(ranOn, std::this_thread::get_id());
    EXPECT_EQ(log.errors.size(), 1u);
}

// The pointer is copied into the routine and stays valid after the lambda that started it; the
// counter itself must outlive the last frame waited for.
Routine CountNextFrame(int* count) {
    co_await NextFrame();
    ++*count;
}

TEST_F(MainThreadTest, RoutineOfAnInactiveOrDeadOwnerStillRuns) {
    const Ref<SceneObject> object = SceneObject::Create("Owner");
    object->SetActive(false);
    int count = 0;
    MainThread::CallRoutine(object->AddComponent<Component>(), [&] { return CountNextFrame(&count); });
    // An empty owner stands for one that is already gone.
    MainThread::CallRoutine({}, [&] { return CountNextFrame(&count); });
    RunFrames(2);
    EXPECT_EQ(count, 2);
}

}  // namespace
