/*
 * Checks how rects are fitted to a safe area, to another rect's size, to capped content and to a
 * resized parent. Each test shows a small piece of JSON, lets frames run so that the layout
 * settles, and compares the rect with worked-out numbers.
 */
#include "engine/canvas/Canvas.h"
#include "engine/graphics/Display.h"
#include "engine/scene/RectTransform.h"
#include "support/PlayTest.h"
#include "ui/framework/fitters/SetCanvasBounds.h"

namespace {

class FittersTest : public PlayTest {
protected:
    // Frames run before the lookup, so a change made just before the call is already laid out.
    RectTransform& Find(std::string_view name) {
        RunFrames();
        return screen->FindByName(name)->GetRect();
    }
};

TEST_F(FittersTest, OnlyANotchThatReachesIntoThePictureTakesRoom) {
    struct Device : Component, ISafeAreaSource {
        Rect area;
        std::optional<Rect> GetSafeArea() const override { return area; }
    };
    const Hold window([before = Display::GetWindowSize()] { Display::SetWindowSize(before); });
    Display::SetWindowSize({640, 1622});  // 100 pixels above and below the picture
    Canvas::FitAllToScreen();
    Show(R"({"class": "SetCanvasBounds", "anchor": "fill", "children": [{"id": "safeAreaRect", "anchor": "fill"}]})");
    const Ref<Device> device = screen->AddComponent<Device>();
    EXPECT_EQ(Find("safeAreaRect").GetSize(), Display::tallestSize);

    // The lower edge, 80, lies within the 100-pixel bar, so the bottom stays at -711, half of
    // 1422. The upper edge is 80 + 1392 = 1472, which is 50 below the picture's top at 1522, so
    // the top is 711 - 50 = 661.
    device->area = {{0, 80}, {640, 1392}};
    const Rect safe = Find("safeAreaRect").GetWorldRect();
    EXPECT_NEAR(safe.min.y, -711, 0.01);
    EXPECT_NEAR(safe.GetMax().y, 661, 0.01);
}

TEST_F(FittersTest, ASizeIsFollowedWithinItsLimits) {
    Show(R"({"name": "Master", "box": [500, 50]})");
    // A single number limits both axes, and -1 leaves its axis without a limit.
    const std::pair<const char*, Vec2> cases[] = {
        {"", {500, 50}},
        {R"("minSize": 100)", {500, 100}},
        {R"("minSize": 100, "maxSize": 300)", {300, 100}},
        {R"("maxSize": [-1, 20])", {500, 20}},
    };
    for (const auto& [limits, size] : cases) {
        const auto follower =
            Show(fmt::format(R"({{"class": "MatchRectSize", "set": {{"masterRect": "Master", {}}}}})", limits));
        RunFrames();
        EXPECT_EQ(follower->GetRect().GetSize(), size) << limits;
    }
}

TEST_F(FittersTest, ACappedFitterTakesNoMoreRoomInItsColumn) {
    Show(R"({"name": "Column", "fitContent": "height", "col": [
        {"name": "Capped", "fitContent": "height", "maxHeight": 400, "col": [{"name": "Content", "box": 500}]}]})");
    EXPECT_EQ(Find("Capped").GetSize().y, 400);
    EXPECT_EQ(Find("Column").GetSize().y, 400);
    // Below the cap the fitter follows its content again, so maxHeight is a ceiling and not a
    // fixed height.
    Find("Content").SetSize(Vec2(350));
    EXPECT_EQ(Find("Capped").GetSize().y, 350);
}

TEST_F(FittersTest, OffsetsGrowWithTheParentOnAxesThatHaveAReference) {
    // The width has grown from 1000 to 1500, so 50 becomes 75. The height's reference is 0, so its
    // 50 stays unscaled.
    Show(R"({"box": [1500, 700], "children": [{"name": "Inner", "class": "IrregularScaleAnchorHelper",
        "initialParentSize": [1000, 0], "anchor": "fill", "inset": 50}]})");
    EXPECT_EQ(Find("Inner").GetOffsetMin(), Vec2(75, 50));
    EXPECT_EQ(Find("Inner").GetOffsetMax(), Vec2(-75, -50));
}

}  // namespace
