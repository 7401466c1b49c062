#include <gtest/gtest.h>

#include "modes/pve/rules/CylinderSpin.h"
#include "modes/pve/rules/CylinderView.h"

namespace {

constexpr float frame = 1.0f / 60;

void Pass(CylinderSpin& spin, float seconds, float step = frame) {
    for (int i = 0; i < std::lround(seconds / step); ++i) spin.Advance(step);
}

CylinderSpin MakeSpinAt(float angle) {
    CylinderSpin spin;
    spin.MaxClamp = 200;
    spin.SetAngle(angle);
    return spin;
}

TEST(CylinderSpinTest, AFlickGlidesEquallyFarAtAnyFrameRate) {
    for (const float step : {1.0f / 30, frame, 1.0f / 120}) {
        CylinderSpin spin = MakeSpinAt(50);
        spin.BeginDrag();
        spin.Drag(10 * step / frame);
        spin.Advance(step);
        const float released = spin.GetAngle();
        spin.EndDrag();
        Pass(spin, 2, step);
        EXPECT_NEAR(spin.GetAngle() - released, 10 * 0.7f / (1 - 0.7f), 0.1f) << step;
    }
}

TEST(CylinderSpinTest, AFingerThatRestsHoldsTheMapStill) {
    CylinderSpin spin = MakeSpinAt(50);
    spin.BeginDrag();
    spin.Drag(10);
    Pass(spin, 1);
    spin.EndDrag();
    Pass(spin, 1);
    EXPECT_EQ(spin.GetAngle(), 60);
}

TEST(CylinderSpinTest, BeyondALimitTheDragEndsAndTheMapComesBack) {
    for (const auto& [start, pull, limit] : {std::array{195.f, 8.f, 200.f}, std::array{6.f, -8.f, 3.f}}) {
        CylinderSpin spin = MakeSpinAt(start);
        spin.BeginDrag();
        spin.Drag(pull);
        spin.Drag(pull);
        EXPECT_EQ(spin.GetAngle(), start + pull);
        Pass(spin, 1);
        EXPECT_EQ(spin.GetAngle(), limit);
    }
}

TEST(CylinderSpinTest, AMoveTakesLongerTheFurtherItGoesAndAFingerStopsIt) {
    for (const auto& [target, seconds] : {std::pair{10.f, 1.f}, {40.f, 1.f}, {190.f, 2.82f}}) {
        CylinderSpin spin = MakeSpinAt(10);
        spin.MoveTo(target);
        Pass(spin, seconds - 0.05f);
        EXPECT_TRUE(spin.IsMovingToFocus()) << target;
        Pass(spin, 0.1f);
        EXPECT_FALSE(spin.IsMovingToFocus()) << target;
        EXPECT_EQ(spin.GetAngle(), target);
    }
    CylinderSpin spin = MakeSpinAt(10);
    spin.MoveTo(100);
    Pass(spin, 0.2f);
    const float caught = spin.GetAngle();
    spin.BeginDrag();
    Pass(spin, 3);
    EXPECT_EQ(spin.GetAngle(), caught);
}

TEST(CylinderViewTest, TilesKeepTheirStateInABandAtEitherEdge) {
    using enum PortraitShowStatus;
    const CylinderView view{{}, CylinderView::GetAngleToFocus({0, 100}, false)};
    for (const auto& [fromFocus, status] : {std::pair{0.f, Show},
                                            {37.9f, Show},
                                            {38.f, Stay},
                                            {42.f, Stay},
                                            {42.01f, Hide},
                                            {-20.f, Stay},
                                            {-24.f, Stay},
                                            {-24.01f, Hide}}) {
        EXPECT_EQ(view.IsQuestNodeVisible({0, 100 + fromFocus}), status) << fromFocus;
    }
}

TEST(CylinderViewTest, TheGroundFillsTheScreenUpToTheHorizonAndThingsSinkBehindIt) {
    for (const float height : {1138.f, 1422.f}) {
        const CylinderView view{{{0, 0}, {640, height}}, 30};
        const float horizon = view.Project({0, view.GetHorizon()}).position.y;
        EXPECT_LT(view.Project({0, view.GetNearEdge()}).position.y, 0);
        EXPECT_FLOAT_EQ(view.Project({0, 30 + CylinderView::focusAngle}).scale, 1);
        EXPECT_LT(view.Project({0, view.GetHorizon() - 5}).position.y, horizon);

        float furthest = view.GetHorizon();
        while (view.IsInSight({0, furthest})) furthest += 1;
        const CylinderView::Projection venue = view.Project({0, furthest});
        EXPECT_LT(venue.position.y + 380 * venue.scale, horizon) << "The highest building would pop out of the sky";
    }
}

}  // namespace
