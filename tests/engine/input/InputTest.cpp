#include "engine/input/Input.h"

#include <gtest/gtest.h>

TEST(InputTest, TwoTapsWithinOneFrameAreShownOneStepAFrame) {
    Input input;
    for (const float x : {10.0f, 50.0f}) {
        input.ReportTouch(7, TouchPhase::Began, {x, 0});
        input.ReportTouch(7, TouchPhase::Moved, {x + 1, 0});
        input.ReportTouch(7, TouchPhase::Ended, {x + 3, 0});
    }
    const std::tuple<TouchPhase, float, float> frames[] = {
        {TouchPhase::Began, 10, 0}, {TouchPhase::Ended, 13, 3}, {TouchPhase::Began, 50, 0}, {TouchPhase::Ended, 53, 3}};
    for (const auto& expected : frames) {
        input.BeginFrame();
        ASSERT_EQ(input.GetTouches().size(), 1u);
        const Touch touch = input.GetTouches()[0];
        EXPECT_EQ(std::tuple(touch.phase, touch.position.x, touch.deltaPosition.x), expected);
    }
    input.BeginFrame();
    EXPECT_TRUE(input.GetTouches().empty());
}

TEST(InputTest, FingersTakeTheLowestFreeIdAndAreCancelledTogether) {
    Input input;
    input.ReportTouch(100, TouchPhase::Began, {});
    input.ReportTouch(200, TouchPhase::Began, {});
    input.BeginFrame();
    input.ReportTouch(100, TouchPhase::Ended, {});
    input.BeginFrame();
    input.ReportTouch(300, TouchPhase::Began, {});
    input.BeginFrame();
    ASSERT_EQ(input.GetTouches().size(), 2u);
    EXPECT_EQ(input.GetTouches()[0].fingerId, 1);
    EXPECT_EQ(input.GetTouches()[1].fingerId, 0);

    input.ReportAllCancelled();
    input.BeginFrame();
    for (const Touch& touch : input.GetTouches()) EXPECT_EQ(touch.phase, TouchPhase::Cancelled);
}

TEST(InputTest, AKeyThatRepeatsTypesAgainButIsPressedOnce) {
    Input input;
    for (const bool first : {true, false}) {
        input.ReportKeyDown(Key::Back);
        input.BeginFrame();
        EXPECT_EQ(input.WasKeyPressed(Key::Back), first);
        EXPECT_TRUE(input.IsKeyDown(Key::Back));
        EXPECT_EQ(input.GetKeystrokes().size(), 1u);
    }
}
