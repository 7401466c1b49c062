/*
 * Tests four helpers around a scroll view: an endless carousel, centring on an item, a spacer that
 * centres short content, and a tile that switches off its content when out of view. Each test
 * shows a small inline template, moves or resizes something, lets frames or time pass and then
 * compares world positions. The boxes are centred on 0, so a centre of 0 means the middle of the
 * view.
 */
#include "engine/scene/RectTransform.h"
#include "engine/widgets/ScrollView.h"
#include "support/PlayTest.h"
#include "ui/framework/lists/ScrollLoopController.h"
#include "ui/framework/lists/ScrollRectEnsureVisible.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

class ScrollHelpersTest : public PlayTest {
protected:
    // Dereferences what it finds, so the name must exist on the screen that is shown.
    RectTransform& Find(std::string_view name) { return screen->FindByName(name)->GetRect(); }
    Vec2 GetCentre(std::string_view name) { return Find(name).GetWorldRect().GetCenter(); }
};

TEST_F(ScrollHelpersTest, ACarouselKeepsNeighboursAroundTheNearestCell) {
    const auto loop = Show(R"({"class": "ScrollLoopController", "horizontal": true, "movementType": "Unrestricted",
        "box": 100, "cellSize": 90, "spacing": 10, "scroll": {"box": 100, "children": [
          {"id": "objs", "name": "0", "at": [0, 0]}, {"id": "objs", "name": "1", "at": [100, 0]},
          {"id": "objs", "name": "2", "at": [200, 0]}]}})")
                          ->GetComponent<ScrollLoopController>();
    const Ref<ScrollView> view = loop->GetComponent<ScrollView>();
    loop->Init();
    const float start = GetCentre("0").x;
    // A cell and its gap take 100, and three cells repeat every 300. The nearest cell changes at
    // 50, so 49 gives cell 0 and 51 gives cell 1; 400 is step 4, again cell 1, and -51 is step -1,
    // which is cell 2.
    const std::pair<float, int> cases[] = {{49, 0}, {51, 1}, {400, 1}, {-51, 2}, {-600, 0}};
    for (const auto& [offset, cell] : cases) {
        view->SetOffset({offset, 0});
        RunFrames();
        ASSERT_EQ(loop->GetCentredCell(), cell) << offset;
        const float centre = GetCentre(std::to_string(cell)).x;
        // The nearest cell is never more than half a step from the middle.
        EXPECT_NEAR(centre, start, 50) << offset;
        EXPECT_EQ(GetCentre(std::to_string((cell + 1) % 3)).x, centre + 100) << offset;
        // Adding 2 and taking the remainder of 3 gives the previous cell without a negative
        // number.
        EXPECT_EQ(GetCentre(std::to_string((cell + 2) % 3)).x, centre - 100) << offset;
    }

    view->SetOffset({700, 0});
    // Offset 700 is step 7, and 7 % 3 is 1. The call puts that cell exactly in the middle without
    // waiting for a frame.
    EXPECT_EQ(loop->ResetPosition(), 1);
    EXPECT_EQ(GetCentre("1").x, start);
}

TEST_F(ScrollHelpersTest, AnItemIsCentredAsFarAsTheEndsAllow) {
    const auto helper = Show(R"({"class": "ScrollRectEnsureVisible", "box": 300,
        "scroll": {"col": [{"repeat": 10, "name": "Row$i", "box": 100}]}})")
                            ->GetComponent<ScrollRectEnsureVisible>();
    // Row5 comes twice to check that a centred row stays where it is. The first and last rows stop
    // 100 from the middle, because the view of 300 can't scroll past the ends.
    const std::pair<const char*, float> cases[] = {{"Row5", 0}, {"Row5", 0}, {"Row9", -100}, {"Row0", 100}};
    for (const auto& [row, y] : cases) {
        helper->CenterOnItem(Find(row));
        RunSeconds(0.3);
        EXPECT_NEAR(GetCentre(row).y, y, 0.1) << row;
    }

    const auto grow = Show(R"({"style": "tweens", "components": [
        {"class": "TweenHeight", "target": "Row3", "from": 100, "to": 260, "duration": 0.5}]})")
                          ->GetComponent<UITweenController>();
    grow->Play();
    // Row3 grows by 160 while the view moves, which shifts Row4. The running tween is passed along
    // so that the row still ends in the middle.
    helper->CenterOnItem(Find("Row4"), grow);
    RunSeconds(0.8);
    EXPECT_NEAR(GetCentre("Row4").y, 0, 0.1);
}

TEST_F(ScrollHelpersTest, ASpacerCentresShortContentOnly) {
    Show(R"({"box": 300, "horizontal": true, "scroll": {"row": [{"name": "Spacer", "class": "ScrollRectCenterSpacer"},
        {"name": "Item", "box": 100}]}})");
    RunFrames(3);
    EXPECT_EQ(GetCentre("Item").x, 0);
    // Wider than the box of 300, so no room is left to share out and the spacer has to shrink to
    // nothing.
    Find("Item").SetSize({500, 100});
    RunFrames(3);
    EXPECT_EQ(Find("Spacer").GetSize().x, 0);
}

TEST_F(ScrollHelpersTest, ATileHidesItsContentOutsideTheViewport) {
    const auto view = Show(R"({"box": 300, "scroll": {"col": [{"box": 310},
        {"class": "ScrollerTileAutoHide", "box": 100, "children": [{"id": "autoHideRoot", "anchor": "fill"}]}]}})");
    // The box above the tile is 310 high, so the tile starts below a view of 300. Scrolling by 10
    // brings the edge of the view to the tile, which is enough to switch its content on.
    Play("frames 2 \n expect gone autoHideRoot");
    view->GetComponent<ScrollView>()->SetOffset({0, 10});
    Play("frames 1 \n expect exists autoHideRoot");
}

}  // namespace
