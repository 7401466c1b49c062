#include "engine/graphics/Display.h"

#include <gmock/gmock.h>

namespace {

struct DisplayTest : testing::Test {
    ~DisplayTest() override { Display::SetWindowSize(Display::shortestSize); }
};

TEST_F(DisplayTest, ThePictureStaysUprightInTheMiddle) {
    const std::pair<Int2, Rect> cases[] = {
        {{640, 1138}, {{0, 0}, {640, 1138}}}, {{1920, 1138}, {{640, 0}, {640, 1138}}},
        {{520, 1150}, {{0, 0}, {520, 1150}}}, {{1080, 2400}, {{0, 0}, {1080, 2400}}},
        {{320, 911}, {{0, 100}, {320, 711}}}, {{361, 640}, {{0, 0}, {361, 640}}},
    };
    for (const auto& [window, picture] : cases) {
        Display::SetWindowSize(window);
        EXPECT_EQ(Display::GetPictureRect(), picture) << window.x << " x " << window.y;
    }
}

TEST_F(DisplayTest, MousePositionsBecomeUnitsOfThePictureOnADenseDisplay) {
    Display::SetWindowSize({2000, 2276}, 2);
    EXPECT_EQ(Display::WindowToScreenPoint({180, 0}), Vec2(0, 1138));
    EXPECT_EQ(Display::WindowToScreenPoint({500, 1000}), Vec2(320, 138));
    EXPECT_EQ(Display::ScreenToWindowPoint({320, 138}), Vec2(500, 1000));
}

}  // namespace
