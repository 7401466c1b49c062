/*
 * Runs command chains on simulated time and compares the order of their effects as one string of
 * letters. Each test builds a chain, starts it with an owner, lets frames or seconds pass and
 * reads the trace. Restarting, skipping, stopping, destruction and failing steps are all told
 * apart by which letters appear and whether the completion mark follows.
 */
#include "core/commands/GroupCommands.h"
#include "core/commands/StepCommands.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"

namespace {

/// Every step writes a letter into `trace`, and the watched command's completion a "!".
class CommandTest : public SceneTest, public Object {
public:
    // The first letter comes at once and the second a second later, so a routine cut off in
    // between leaves just one.
    Routine WriteTwice(char letter) {
        trace += letter;
        co_await Seconds(1);
        trace += letter;
    }

protected:
    std::function<void()> Write(char letter) {
        return [this, letter] { trace += letter; };
    }
    // Hands out a factory, not a running routine, because each start of the command needs a fresh
    // one.
    RoutineCommand::Factory Slowly(char letter) {
        return [this, letter] { return WriteTwice(letter); };
    }
    void Watch(Command& command) {
        command.onComplete.Connect(this, [this](Command&) { trace += '!'; });
    }

    std::string trace;
};

TEST_F(CommandTest, ChainRunsInOrderAndCanBeStartedAgain) {
    SerialCommand chain;
    chain.Add<ActionCommand>(Write('a'));
    auto& together = chain.Add<ParallelCommand>();
    together.Add<ActionCommand>(0.5f, Write('c'));
    together.Add<RoutineCommand>(Slowly('b'));
    // An empty chain has to complete by itself, or the parallel command around it would wait
    // forever.
    together.Add<SerialCommand>();
    chain.Add<ConditionalCommand>([] { return false; }, std::make_unique<ActionCommand>(Write('x')),
                                  std::make_unique<ActionCommand>(Write('d')));
    Watch(chain);

    chain.Start(*this);
    // Starting a running chain changes nothing; a restart would show as further letters in the
    // trace.
    chain.Start(*this);
    EXPECT_EQ(trace, "ab");
    // A running chain takes no new steps.
    EXPECT_FALSE(chain.Add(std::make_unique<WaitCommand>(1)));
    RunSeconds(1.1);
    // 'c' comes at 0.5 seconds and the second 'b' at 1. Only then is the parallel step over, so
    // 'd' and the completion follow.
    EXPECT_EQ(trace, "abcbd!");
    chain.Start(*this);
    RunSeconds(1.1);
    EXPECT_EQ(trace, "abcbd!abcbd!");
}

TEST_F(CommandTest, SkippingRunsEveryStepAtOnceAlsoThoseThatAreDone) {
    SerialCommand chain;
    chain.Add<ActionCommand>(Write('a'));
    chain.Add<RoutineCommand>(Slowly('b'), Write('B'));
    chain.Add<ActionCommand>(1, Write('c'));
    chain.Add<RoutineCommand>(Slowly('d'));
    Watch(chain);

    chain.Start(*this);
    chain.SkipToEnd();
    // The start gives "ab". Skipping then runs every step: 'a' again, 'B' as the skip action of
    // the running routine, 'c' without its delay, and 'd' by starting its routine, which has no
    // skip action.
    EXPECT_EQ(trace, "abaBcd!");
    RunSeconds(3);
    // The routine of 'd' goes on after the skip and writes its second letter, while that of 'b'
    // was ended by it.
    EXPECT_EQ(trace, "abaBcd!d");
}

TEST_F(CommandTest, StoppedOrDestroyedCommandsDoNothingMore) {
    for (const bool destroy : {false, true}) {
        trace.clear();
        auto together = std::make_unique<ParallelCommand>();
        together->Add<SerialCommand>().Add<ActionCommand>(1, Write('a'));
        together->Add<RoutineCommand>(Slowly('b'));
        Watch(*together);

        together->Start(*this);
        destroy ? together.reset() : together->Stop();
        // Outlasts both the delayed 'a' and the second 'b', so either would show if it were still
        // pending.
        RunSeconds(2);
        EXPECT_EQ(trace, "b");
    }
}

TEST_F(CommandTest, StepMayDestroyItsOwnChain) {
    auto together = std::make_unique<ParallelCommand>();
    // The command is destroyed while its own Start is going through the steps, so Start must not
    // touch its members afterwards. The next step must not run.
    together->Add<ActionCommand>([&] { together.reset(); });
    together->Add<ActionCommand>(Write('x'));
    together->Start(*this);

    auto chain = std::make_unique<SerialCommand>();
    chain->Add<RoutineCommand>(Slowly('a'));
    // Here the chain goes away inside its own completion call, after the routine has written both
    // letters.
    chain->onComplete.Connect(this, [&](Command&) { chain.reset(); });
    chain->Start(*this);
    RunSeconds(2);
    EXPECT_EQ(trace, "aa");
    EXPECT_FALSE(chain);
}

// Throws a frame later, so the error arises outside the call to Start and has to be caught where
// the routine is resumed.
Routine FailLater() {
    co_await NextFrame();
    Throw("broken");
}

TEST_F(CommandTest, FailingStepsAreLoggedAndTheChainGoesOn) {
    const LogCapture log;
    SerialCommand chain;
    chain.Add<ActionCommand>([] { Throw("broken"); });
    chain.Add<RoutineCommand>(FailLater);
    Watch(chain);
    chain.Start(*this);
    RunFrames(2);
    EXPECT_EQ(trace, "!");
    EXPECT_EQ(log.errors.size(), 2u);
}

TEST_F(CommandTest, WaitForEventUnsubscribesHoweverItEnds) {
    // Both ways of ending are tried on the same command: the event itself, then a skip. Each must
    // take the listener off again.
    Event<> bell;
    WaitForEventCommand wait([&](Callback<> trigger) { bell.Connect(trigger); },
                             [&](Callback<> trigger) { bell.Disconnect(trigger); });
    Watch(wait);
    wait.Start(*this);
    bell.Raise();
    EXPECT_EQ(trace, "!");
    wait.Start(*this);
    wait.SkipToEnd();
    EXPECT_EQ(trace, "!!");
    EXPECT_FALSE(bell.HasListeners());
}

// Keeps the completion it is given, so the test decides when the tweens finish.
struct FakeTweens : Object, ITweenSet {
    void PlayTweens(Completion finished) override { playing = finished; }
    void ForceTweensToEnd() override { isAtEnd = true; }
    void StopAndResetTweens() override { playing = {}; }

    Completion playing;
    bool isAtEnd = false;
};

TEST_F(CommandTest, TweenCommandCompletesWithItsTweensButNotAfterAStop) {
    auto tweens = std::make_unique<FakeTweens>();
    UITweenCommand command{Ref(*tweens)};
    Watch(command);

    command.Start(*this);
    tweens->playing.Done();
    EXPECT_EQ(trace, "!");

    command.Start(*this);
    command.Stop();
    // The stop has dropped the stored completion, and even after some frames that must not count
    // as finishing.
    RunFrames(2);
    EXPECT_EQ(trace, "!");
    command.SkipToEnd();
    EXPECT_TRUE(tweens->isAtEnd);

    command.Start(*this);
    // Tweens destroyed while playing can no longer report their end. The command must complete all
    // the same, which gives the third mark.
    tweens.reset();
    RunFrames(2);
    EXPECT_EQ(trace, "!!!");
}

TEST_F(CommandTest, AFailingConditionOrSubscriptionDoesNotHangTheChain) {
    const LogCapture log;
    SerialCommand chain;
    // A condition that throws counts as false, so the second branch writes 'a'.
    chain.Add<ConditionalCommand>([]() -> bool { Throw("broken"); }, std::make_unique<ActionCommand>(Write('x')),
                                  std::make_unique<ActionCommand>(Write('a')));
    // With a failed subscription no event could ever arrive, so the step completes at once.
    chain.Add<WaitForEventCommand>([](Callback<>) { Throw("broken"); }, [](Callback<>) {});
    Watch(chain);
    chain.Start(*this);
    EXPECT_EQ(trace, "a!");
    EXPECT_EQ(log.errors.size(), 2u);
}

TEST_F(CommandTest, AChainEndsWithItsOwner) {
    ParallelCommand both;
    both.Add<ActionCommand>(0.5f, Write('x'));
    auto& chain = both.Add<SerialCommand>();
    chain.Add<RoutineCommand>(Slowly('a'));
    chain.Add<ActionCommand>(Write('y'));
    Watch(both);
    // The temporary owner dies at the end of this statement. The routine already running still
    // writes its second 'a', but the delayed 'x', the next step 'y' and the completion never come.
    both.Start(Object());
    RunSeconds(2);
    EXPECT_EQ(trace, "aa");
}

}  // namespace
