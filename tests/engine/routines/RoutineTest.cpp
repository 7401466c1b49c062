/*
 * Runs routines on a Scheduler with a hand-driven Clock and checks when they wake, how they end
 * and who is told. The helper routines write to one shared trace, also when their holds are
 * released, so a test can compare the exact order of events. RunFrames takes the place of the game
 * loop. A routine awaited directly belongs to its waiter, while one started on its own is only
 * watched through its handle.
 */
#include <gmock/gmock.h>

#include "engine/base/Clock.h"
#include "engine/routines/Scheduler.h"
#include "engine/routines/Waits.h"
#include "support/LogCapture.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Global, so that routines can write to it even while they are being torn down. The fixture
// empties it before each test.
std::vector<std::string> trace;

// The action runs when the hold is let go, so this line in the trace marks the moment a routine's
// local variables die.
Hold TraceRelease(std::string name) {
    return Hold([name] { trace.push_back("released " + name); });
}

// The name is taken by value: a coroutine keeps its parameters across waits, but a reference could
// outlive its string. "woke" comes before "released", because the hold goes at the end of the
// body.
Routine Sleep(std::string name, double seconds) {
    const Hold hold = TraceRelease(name);
    co_await Seconds(seconds);
    trace.push_back("woke " + name);
}

Routine Around(Routine inner) {
    const Hold hold = TraceRelease("outer");
    co_await std::move(inner);
    trace.push_back("went on");
}

// Unlike Around it does not own what it waits for: the other routine was started separately and
// runs on if this one is stopped.
Routine Follow(RoutineHandle other) {
    const Hold hold = TraceRelease("follower");
    co_await other;
    trace.push_back("followed");
}

Routine FailAfter(double seconds) {
    co_await Seconds(seconds);
    Throw("broken");
}

struct Sleeper : Object {
    Routine Nap() { co_await Sleep("nap", 1); }
};

class RoutineTest : public testing::Test {
protected:
    RoutineTest() { trace.clear(); }

    // Time moves first, so that routines see the new time when they resume. Dropped answers are
    // delivered before that, so that their waiters go on in the same frame.
    void RunFrames(int count) {
        for (int i = 0; i < count; ++i) {
            clock.Advance(1.0 / 60);
            Completion::DeliverDropped();
            scheduler.Resume();
        }
    }

    Clock clock;
    Scheduler scheduler{clock};
};

TEST_F(RoutineTest, WakesInTheFrameInWhichItsTimeIsOver) {
    const RoutineHandle routine = scheduler.Start(Sleep("a", 0.3f));
    // The wait is known right after Start, without a frame: a routine runs at once up to its first
    // wait.
    EXPECT_EQ(scheduler.GetNextWakeTime(), 0.3f);
    // 17 frames are 0.283 s, too early. 18 frames make 0.3 s, which is a hair less than 0.3f read
    // as a double (0.30000001), yet the routine has to wake there and not one frame late.
    RunFrames(17);
    EXPECT_TRUE(routine.IsActive());
    RunFrames(1);
    EXPECT_EQ(routine.GetState(), RoutineState::Finished);
    EXPECT_TRUE(scheduler.IsIdle());
}

TEST_F(RoutineTest, PauseStopsGameTimeButNotRealTime) {
    const RoutineHandle game = scheduler.Start(Sleep("game", 0.1));
    const RoutineHandle real = scheduler.Start([]() -> Routine { co_await RealSeconds(0.1); }());
    Hold pause = clock.HoldTimeScale(0);
    // Half a second of real time passes, but no game time.
    RunFrames(30);
    EXPECT_TRUE(game.IsActive());
    EXPECT_FALSE(real.IsActive());
    pause.Release();
    // Six frames are the 0.1 s of game time that the first routine still has to wait.
    RunFrames(6);
    EXPECT_FALSE(game.IsActive());
}

TEST_F(RoutineTest, StopLetsGoOfHoldsInnermostFirstAndStopsWaiters) {
    const RoutineHandle routine = scheduler.Start(Around(Sleep("inner", 1)));
    const RoutineHandle follower = scheduler.Start(Follow(routine));
    // EndOf waits for the end of any kind, so the watcher finishes where the follower, which
    // awaits the handle itself, is stopped as well.
    const RoutineHandle watcher =
        scheduler.Start([](RoutineHandle other) -> Routine { co_await EndOf(other); }(routine));
    routine.Stop();
    EXPECT_THAT(trace, ElementsAre("released inner", "released outer", "released follower"));
    EXPECT_EQ(follower.GetState(), RoutineState::Stopped);
    // The follower was stopped inside Stop, while the watcher goes on with the next frame.
    RunFrames(1);
    EXPECT_EQ(watcher.GetState(), RoutineState::Finished);
}

TEST_F(RoutineTest, StoppedFromInsideItEndsAtItsNextWait) {
    RoutineHandle self;
    // The routine gets a pointer, because `self` is assigned only after Start returns. Waiting for
    // a frame first makes sure that the handle is there.
    self = scheduler.Start(Around([](RoutineHandle* handle) -> Routine {
        co_await NextFrame();
        handle->Stop();
        trace.push_back("still running");
        // The condition is true at once, but reaching a wait is enough to end a stopped routine.
        co_await Until([] { return true; });
        trace.push_back("never");
    }(&self)));
    RunFrames(2);
    EXPECT_THAT(trace, ElementsAre("still running", "released outer"));
}

TEST_F(RoutineTest, MemberRoutineEndsWithItsObjectAndItsWaitersGoOn) {
    auto sleeper = std::make_unique<Sleeper>();
    scheduler.Start(Around(sleeper->Nap()));
    scheduler.Start(Follow(scheduler.Start(sleeper->Nap())));
    // A member routine is tied to its object from the call on, even before it is started.
    Routine notStarted = sleeper->Nap();
    sleeper.reset();
    // Both naps let go of their holds while the object is being destroyed. Their waiters are not
    // run there but in the next frame, and the trace is emptied to tell the two apart.
    EXPECT_THAT(std::exchange(trace, {}), ElementsAre("released nap", "released nap"));
    EXPECT_EQ(scheduler.Start(std::move(notStarted)).GetState(), RoutineState::OwnerGone);
    RunFrames(1);
    EXPECT_THAT(trace, ElementsAre("went on", "released outer", "followed", "released follower"));
}

TEST_F(RoutineTest, WaiterGoesOnInTheSameFrameAndAStartedChildOutlivesIt) {
    const auto parent = [](Scheduler* runner, std::string name) -> Routine {
        co_await runner->Start(Sleep(name, 0.01));
        trace.push_back("after " + name);
    };
    scheduler.Start(parent(&scheduler, "kept"));
    // Stops the parent only: the child was started on its own and still wakes. "after kept" comes
    // before "woke orphan", so the waiter did not have to wait for another frame.
    scheduler.Start(parent(&scheduler, "orphan")).Stop();
    RunFrames(1);
    EXPECT_THAT(trace, ElementsAre("woke kept", "released kept", "after kept", "woke orphan", "released orphan"));
}

TEST_F(RoutineTest, ExceptionPassesToTheWaiterAndIsLoggedOnce) {
    LogCapture log;
    // The exception passes from FailAfter through Around into Follow. Nobody waits for Follow, so
    // it is the one that gets logged, once and under its own name.
    const RoutineHandle follower = scheduler.Start(Follow(scheduler.Start(Around(FailAfter(0.01)))));
    RunFrames(1);
    EXPECT_EQ(follower.GetState(), RoutineState::Failed);
    EXPECT_THAT(trace, ElementsAre("released outer", "released follower"));
    EXPECT_THAT(log.errors, ElementsAre("Routine Follow failed: broken"));
}

TEST_F(RoutineTest, AnswerTellsHowItEndedAlsoWhenDropped) {
    const auto ask = [](Completion* owed, Outcome* outcome) -> Routine {
        co_await Answer([&](Completion done) { *owed = done; }, outcome);
    };
    for (const Outcome given : {Outcome::Done, Outcome::Failed, Outcome::Dropped}) {
        Completion owed;
        // Starts with a different outcome from the one expected, so that an answer which never
        // arrives cannot pass.
        Outcome heard = given == Outcome::Done ? Outcome::Failed : Outcome::Done;
        const RoutineHandle routine = scheduler.Start(ask(&owed, &heard));
        RunFrames(1);
        EXPECT_TRUE(routine.IsActive());
        if (given != Outcome::Dropped) owed.Finish(given);
        // Lets go of the completion. If it was not finished before, this is what makes the outcome
        // Dropped, and the next frame delivers it.
        owed = {};
        RunFrames(1);
        EXPECT_FALSE(routine.IsActive());
        EXPECT_EQ(heard, given);
    }
}

TEST_F(RoutineTest, LongWaitIsLoggedOnceWithItsPlace) {
    LogCapture log;
    scheduler.Start([]() -> Routine { co_await Until([] { return false; }); }());
    // 590 frames are 9.8 s, still without a warning. After 1200 more, at 29.8 s, there must be one
    // and not a second.
    RunFrames(590);
    EXPECT_THAT(log.warnings, IsEmpty());
    RunFrames(1200);
    EXPECT_THAT(log.warnings, ElementsAre(HasSubstr("RoutineTest.cpp:")));
}

Routine CountDown(int depth) {
    if (depth > 0) co_await CountDown(depth - 1);
}

TEST_F(RoutineTest, DeepNestingNeedsNoMachineStack) {
    // Nothing here waits for a frame, so it is finished when Start returns. With ordinary nested
    // calls, going down or coming back through 100,000 levels could overflow the stack.
    EXPECT_EQ(scheduler.Start(CountDown(100'000)).GetState(), RoutineState::Finished);
}

}  // namespace
