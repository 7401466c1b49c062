/*
 * Plays moves between the two wrestlers of a ring built from JSON, and steps the scene to see what
 * follows. The tests of moves call Perform, then run frames until an animator state changes or the
 * ring is no longer busy, and look at figures, camera, effects and blows. Because the fixture
 * builds its ring anew for each test, no move carries over into the next one.
 */
#include "battle/scene/Ring.h"

#include "battle/scene/RingWrestler.h"
#include "engine/animation/Animator.h"
#include "engine/effects/Effect.h"
#include "engine/figures/Figure.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/Transform.h"
#include "support/SceneTest.h"

namespace {

class RingTest : public SceneTest {
protected:
    static std::string_view GetState(const RingWrestler& wrestler) { return wrestler.GetAnimator().GetState().name; }

    // Must stay above the two references: members are initialised in the order of their
    // declaration, and both are taken from the ring.
    Ref<Ring> ring =
        Build(R"({"use": "battle/ring", "leftModel": "comet", "rightModel": "yeti"})")->GetComponent<Ring>();
    RingWrestler& left = ring->GetWrestler(RingSide::Left);
    RingWrestler& right = ring->GetWrestler(RingSide::Right);
};

TEST_F(RingTest, ABlowLandsWithBurstFreezeAndShakeInThatOrder) {
    const Transform& camera = FindFirst<Camera>()->GetTransform();
    const Vec3 cameraAtRest = camera.GetPosition();
    left.Perform("Punch");
    RunFrames(5);
    EXPECT_EQ(GetState(right), "guard");
    // Together with the check after five frames, this pins the contact down from both sides.
    ASSERT_TRUE(RunUntil([&] { return GetState(right) == "hit"; }, 2 * frameTime));
    EXPECT_TRUE(FindFirst<Effect>());

    const Vec3 atContact = right.GetFigure().GetRootPlace();
    // Three frames after the contact neither figure nor camera has moved; four frames later both
    // have.
    RunFrames(3);
    EXPECT_EQ(right.GetFigure().GetRootPlace(), atContact);
    EXPECT_EQ(camera.GetPosition(), cameraAtRest);
    RunFrames(4);
    EXPECT_GT(right.GetFigure().GetRootPlace().x, atContact.x + 10);
    EXPECT_NE(camera.GetPosition(), cameraAtRest);

    ASSERT_TRUE(RunUntil([&] { return !ring->IsBusy(); }, 0.4));
    EXPECT_EQ(camera.GetPosition(), cameraAtRest);
}

TEST_F(RingTest, EveryAttackLandsOnceAndEndsWithBothOnGuard) {
    int blows = 0;
    right.blowLanded.Connect(ring.Get(), [&] { ++blows; });
    for (const char* move : {"Punch", "Hook", "Kick", "Throw"}) {
        SCOPED_TRACE(move);
        right.Perform(move);
        ASSERT_TRUE(RunUntil([&] { return !ring->IsBusy(); }, 2.5));
        RunFrames();
        // The exchange sets the count back to 0, so each move answers for its own blows alone.
        EXPECT_EQ(std::exchange(blows, 0), 1);
        EXPECT_EQ(GetState(left), "guard");
        EXPECT_EQ(GetState(right), "guard");
    }
}

TEST_F(RingTest, OneAloneTakesTheMiddleAndHitsTheAir) {
    ring->SetWrestler(RingSide::Right, "");
    EXPECT_EQ(left.GetTransform().GetPosition().x, 0);
    left.Perform("Kick");
    RunSeconds(0.3);
    EXPECT_FALSE(FindFirst<Effect>());
    EXPECT_TRUE(RunUntil([&] { return !ring->IsBusy(); }, 1));
}

TEST_F(RingTest, TheSetComesAndGoesWithItsScreen) {
    ring->GetObject().SetActive(false);
    EXPECT_FALSE(left.IsActiveAndEnabled());
    Destroy(ring->GetObject());
    RunFrames();
    EXPECT_FALSE(FindFirst<Figure>());
}

}  // namespace
