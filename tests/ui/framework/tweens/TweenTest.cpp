/*
 * Checks single tweens and the controller that plays them as a set. Most tests build an object
 * with two tweens, start the set through its controller and read the x position, the outcomes
 * handed to the completion and the state of the input lock. The rule behind them is that a run
 * answers once and gives its input lock back, however it ends. The last test starts a tween
 * directly, without a controller.
 */
#include "engine/app/Frame.h"
#include "engine/scene/Transform.h"
#include "support/SceneTest.h"
#include "ui/framework/tweens/Tweens.h"
#include "ui/framework/tweens/UITweenController.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class TweenTest : public SceneTest {
protected:
    /// Moves x from 0 to 100 in a second, from 7, with these further settings.
    void Make(std::string_view settings = "") {
        // Doubled braces are literal ones for fmt, and the settings land in the TweenPosition.
        // Without settings a comma is left before the closing brace, which the reader has to
        // accept. The 0.1 second TweenScale is there to end early, so that a run that stopped with
        // its shortest tween would be noticed.
        object = Build(fmt::format(R"({{"at": [7, 0], "style": "tweens", "components": [
            {{"class": "TweenScale", "duration": 0.1}}, {{"class": "TweenPosition", "to": [100, 0, 0], {}}}]}})",
                                   settings));
        tweens = object->GetComponent<UITweenController>();
    }
    void Play() {
        tweens->Play(Completion([this](Outcome outcome) { outcomes.push_back(outcome); }));
    }
    float GetX() const { return object->GetTransform().GetLocalPosition().x; }

    Ref<SceneObject> object;
    Ref<UITweenController> tweens;
    // Collects one entry per answered run, in order; it is not cleared by Make, so a test that
    // loops has to empty it.
    std::vector<Outcome> outcomes;
};

TEST_F(TweenTest, ValueFollowsMethodStyleAndDelay) {
    // The linear cases move 100 a second: a delay of 0.5 leaves 0.25 of 0.75 seconds, hence 25.
    // Loop at 1.25 is 0.25 into its second lap, while PingPong is then 0.25 into its way back,
    // hence 75, and at 2.25 it goes forward again. EaseIn gives 100 * (1 - cos 45°) = 29.3. The
    // curve reaches 1.2 half way, and 120 shows that values beyond the goal are not cut off.
    const struct {
        const char* settings;
        double seconds;
        float x;
    } cases[] = {
        {"", 0.25, 25},
        {R"("delay": 0.5)", 0.75, 25},
        {R"("method": "EaseIn")", 0.5, 29.3f},
        {R"("method": "EaseOut", "steeperCurves": true)", 0.5, 91.4f},
        {R"("method": "EaseInOut", "steeperCurves": true)", 0.25, 1.7f},
        {R"("method": "BounceIn")", 0.5, 76.6f},
        {R"("animationCurve": [[0, 0], [0.5, 1.2], [1, 1]])", 0.5, 120},
        {R"("style": "Loop")", 1.25, 25},
        {R"("style": "PingPong")", 1.25, 75},
        {R"("style": "PingPong")", 2.25, 25},
        {R"("duration": 0)", 0, 100},
    };
    for (const auto& [settings, seconds, x] : cases) {
        Make(settings);
        EXPECT_EQ(GetX(), 7) << "it waits for its controller";
        tweens->Play();
        RunSeconds(seconds);
        // At 100 a second, 1.7 allows for about 17 ms of linear motion.
        EXPECT_NEAR(GetX(), x, 1.7) << settings;
    }
}

TEST_F(TweenTest, LocksInputUntilTheLongestIsOverAlsoWhilePausedAndAfterAHitch) {
    Make();
    // The hold has to live as long as the test; the tween must advance although game time stands
    // still.
    const Hold pause = World::GetClock().HoldTimeScale(0);
    Play();
    RunFrame(2);
    // A frame of two seconds would finish the tween, but it counts for maxDelta at most.
    EXPECT_NEAR(GetX(), 100 * UITweener::maxDelta, 0.01);
    RunSeconds(0.5);
    // The 0.1 second scale tween is long over by now, and the lock waits for the longer one.
    EXPECT_TRUE(InputLock::IsLocked());
    EXPECT_THAT(outcomes, IsEmpty());
    RunSeconds(0.5);
    EXPECT_FALSE(InputLock::IsLocked());
    EXPECT_THAT(outcomes, ElementsAre(Outcome::Done));
}

TEST_F(TweenTest, EveryWayOfCuttingARunShortAnswersAndUnlocks) {
    const struct {
        std::function<void()> cut;
        Outcome outcome;
        float x;
    } cases[] = {
        {[&] { tweens->End(); }, Outcome::Done, 100},
        {[&] { tweens->SkipToEnd(); }, Outcome::Done, 100},
        {[&] { tweens->ForceEnd(); }, Outcome::Dropped, 100},
        {[&] { tweens->StopAndReset(); }, Outcome::Done, 7},
        {[&] { object->SetActive(false); }, Outcome::Done, 100},
        {[&] { Destroy(object->GetComponent<TweenPosition>()); }, Outcome::Done, 100},
    };
    for (const auto& [cut, outcome, x] : cases) {
        Make();
        Play();
        RunSeconds(0.2);
        cut();
        RunFrames();
        // Exactly one outcome may have arrived; the exchange empties the list for the next case.
        EXPECT_THAT(std::exchange(outcomes, {}), ElementsAre(outcome));
        EXPECT_EQ(GetX(), x);
        EXPECT_FALSE(InputLock::IsLocked());
    }
}

TEST_F(TweenTest, PlayingAgainCompletesTheRunBeforeAndAnEmptySetCompletesAtOnce) {
    Make();
    Play();
    Play();
    // The second Play answers the first run before starting its own, and the count of one shows
    // that the first lock was given back.
    EXPECT_EQ(outcomes.size(), 1u);
    EXPECT_EQ(InputLock::GetLockInputCount(), 1);
    Destroy(object);
    // Destroying the object answers the run still under way, without waiting for a frame.
    EXPECT_EQ(outcomes.size(), 2u);

    tweens = Build(R"({"style": "tweens"})")->GetComponent<UITweenController>();
    Play();
    // With no tweens to wait for, the answer comes inside Play itself.
    EXPECT_EQ(outcomes.size(), 3u);
    EXPECT_FALSE(InputLock::IsLocked());
}

TEST_F(TweenTest, BeginStartsFromThePresentValueAndReusesItsTween) {
    object = Build(R"({"at": [50, 0]})");
    const auto first = TweenPosition::Begin(*object, 1, {150, 0, 0});
    RunSeconds(0.5);
    // Half way from the present 50 to 150.
    EXPECT_NEAR(GetX(), 100, 0.1);
    // A duration of 0 puts the value in place at once, and the running tween is used again instead
    // of a second one that would pull against it.
    EXPECT_EQ(TweenPosition::Begin(*object, 0, {3, 0, 0}), first);
    EXPECT_EQ(GetX(), 3);
}

}  // namespace
