/*
 * Drives one scroll axis by hand, without widgets or a clock: a test drags, pushes or sets a
 * velocity and then calls Glide with a chosen step until the axis rests. Drag takes the whole way
 * since BeginDrag, and MeasureVelocity has to follow it each frame for a flick to carry on.
 */
#include "engine/widgets/ScrollAxis.h"

#include <gtest/gtest.h>

namespace {

constexpr float frame = 1 / 60.0f;

ScrollAxis MakeAxis(MovementType movement = MovementType::Elastic) {
    ScrollAxis axis;
    axis.range = 1000;
    axis.viewLength = 400;
    axis.movement = movement;
    return axis;
}

/// Returns the highest offset on the way.
float GlideToRest(ScrollAxis& axis, float step = frame) {
    float highest = axis.offset;
    // Five seconds of simulated time bound the loop, so an axis that does not settle fails the
    // check below instead of hanging.
    for (float time = 0; time < 5 && !axis.IsResting(); time += step) {
        axis.Glide(step);
        highest = std::max(highest, axis.offset);
    }
    EXPECT_TRUE(axis.IsResting());
    return highest;
}

}  // namespace

TEST(ScrollAxisTest, AFlickGlidesOnAndAFingerThatRestedDoesNot) {
    for (const int restingFrames : {0, 20}) {
        ScrollAxis axis = MakeAxis();
        axis.BeginDrag();
        for (int i = 1; i <= 10 + restingFrames; ++i) {
            // The finger moves 10 a frame up to 100 and then stays there for the resting frames.
            axis.Drag(10.0f * std::min(i, 10));
            axis.MeasureVelocity(frame);
        }
        GlideToRest(axis);
        // Let go at 10 a frame, or 600 a second, the axis travels on from 100 to about 335. After
        // 20 still frames no velocity is left.
        EXPECT_NEAR(axis.offset, restingFrames == 0 ? 335 : 100, 3);
    }
}

TEST(ScrollAxisTest, AnElasticEndGivesWayCanBeCaughtAndSpringsBack) {
    ScrollAxis axis = MakeAxis();
    axis.BeginDrag();
    axis.Drag(-300);
    const float stretched = axis.offset;
    EXPECT_LT(stretched, -50);
    EXPECT_GT(stretched, -200);

    axis.BeginDrag();
    axis.Drag(0);
    // A new drag starts from the stretched offset as it is; applying the resistance to it again
    // would make it jump.
    EXPECT_NEAR(axis.offset, stretched, 0.01);
    GlideToRest(axis);
    EXPECT_EQ(axis.offset, 0);
}

TEST(ScrollAxisTest, AFlickIntoTheEndRestsThereWhateverTheFrameTime) {
    for (const MovementType movement : {MovementType::Elastic, MovementType::Clamped}) {
        for (const float step : {frame, 0.25f}) {
            ScrollAxis axis = MakeAxis(movement);
            axis.velocity = 4000;
            EXPECT_EQ(GlideToRest(axis, step) > axis.range, movement == MovementType::Elastic);
            EXPECT_EQ(axis.offset, axis.range);
        }
    }
}

TEST(ScrollAxisTest, PushesAddUpAndStopAtTheEnds) {
    ScrollAxis axis = MakeAxis();
    axis.Push(100);
    axis.Glide(frame);
    axis.Push(100);
    GlideToRest(axis);
    // The second push comes while the first still glides, and adds to its target and not to the
    // offset reached so far.
    EXPECT_NEAR(axis.offset, 200, 0.5);
    axis.Push(5000);
    EXPECT_LE(GlideToRest(axis), axis.range);
}
