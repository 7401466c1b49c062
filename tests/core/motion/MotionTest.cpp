/*
 * Checks springs, shakes, ticking values, clip lists and rounding by running simulated frames and
 * comparing the numbers that result. The scene tests step time themselves through the fixture, so
 * their values do not depend on the speed of the machine. The rounding tests need no scene and
 * call the functions directly.
 */
#include "core/motion/ClipHolder.h"
#include "core/motion/Numerics.h"
#include "core/motion/QelSpring.h"
#include "core/motion/Shake.h"
#include "engine/animation/AnimationClip.h"
#include "engine/scene/Transform.h"
#include "support/SceneTest.h"

using namespace EngineUtils;

namespace {

using MotionTest = SceneTest;

TEST_F(MotionTest, KickedSpringSwingsAndComesToRest) {
    const auto spring = SceneObject::Create("Gem")->AddComponent<QelSpring>();
    spring->AddForce(100);
    spring->Step(0.02f);
    EXPECT_NEAR(spring->GetPosition(), 1.9652f, 1e-4f);
    // The swing must pass through zero to the other side. Later the position must be exactly 0, so
    // the spring settles instead of creeping ever closer.
    EXPECT_TRUE(RunUntil([&] { return spring->GetPosition() < -5; }, 1));
    RunSeconds(35);
    EXPECT_EQ(spring->GetPosition(), 0);
}

TEST_F(MotionTest, ShakeFadesAndRestoresHoweverItEnds) {
    const Ref<Transform> transform = SceneObject::Create("Camera")->GetTransform();
    const Vec3 rest(1, 2, 3);
    transform->SetLocalPosition(rest);
    const auto shake = [&] {
        return World::StartRoutine(ShakeRoutine(transform, TransformProperty::LocalPosition, 10, 10, 5, true));
    };

    shake();
    RunFrames(9);
    // One frame before its end the shake is still off its resting place, but by less than 2. The
    // tenth frame puts back the exact position.
    EXPECT_THAT(glm::distance(transform->GetLocalPosition(), rest), testing::AllOf(testing::Gt(0), testing::Lt(2)));
    RunFrames(1);
    EXPECT_EQ(transform->GetLocalPosition(), rest);

    // Stopping restores the position at once, without another frame.
    shake().Stop();
    EXPECT_EQ(transform->GetLocalPosition(), rest);

    const RoutineHandle orphan = shake();
    // The routine outlives its target here and must finish by itself on the next frame.
    Destroy(transform->GetObject());
    RunFrames(1);
    EXPECT_EQ(orphan.GetState(), RoutineState::Finished);
}

TEST_F(MotionTest, TickTowardsNeverOvershoots) {
    RunFrames(1);
    EXPECT_EQ(TickTowards(0, 1, 100), 1);
    // The last argument is the rate for going down: at 60 frames a second, -60 takes 1 off, from 5
    // to 4. Above, 100 / 60 would pass the target and is held at 1.
    EXPECT_FLOAT_EQ(TickTowards(5, 0, 600, -60), 4);
}

TEST_F(MotionTest, AHolderTakesClipsByNameOrWrittenInPlace) {
    const auto holder = Build(R"({"class": "ClipHolder", "clips": ["wrestler/punch", {"length": 2}]})");
    const auto& clips = holder->GetComponent<ClipHolder>()->clips;
    ASSERT_EQ(clips.size(), 2u);
    EXPECT_EQ(clips[0], AnimationClip::Load("wrestler/punch"));
    EXPECT_EQ(clips[1]->length, 2);
}

TEST(Numerics, TiesGoToTheEvenNeighbour) {
    EXPECT_EQ(RoundToDecimalPlaces(2.5f, 0), 2);
    EXPECT_EQ(RoundToDecimalPlaces(-3.5f, 0), -4);
    EXPECT_FLOAT_EQ(RoundToDecimalPlaces(1.26f, 1), 1.3f);
    // 1.25 / 0.5 is 2.5, a tie that goes to 2 steps, so 1. For 1.3 it is 2.6, which gives 3 steps,
    // so 1.5.
    EXPECT_EQ(Snap(0.5f, 1.25f), 1);
    EXPECT_EQ(Snap(0.5f, 1.3f), 1.5f);
}

}  // namespace
