/*
 * Follows a marquee's text from the right edge of its window until it fills the window for good.
 */
#include "ui/framework/widgets/ScrollTextObject.h"

#include "engine/scene/RectTransform.h"
#include "engine/text/Label.h"
#include "support/PlayTest.h"

namespace {

using ScrollTextObjectTest = PlayTest;

TEST_F(ScrollTextObjectTest, EntersFromTheRightOnceActiveAndThenNeverLeavesAHole) {
    const Ref<SceneObject> window = Show(R"({"use": "ui/marquee", "box": [300, 36], "active": false})");
    const Ref<Label> label = window->GetComponentInChildren<Label>();
    const auto getLeft = [&] { return label->GetRect().GetAnchoredPosition().x; };
    window->GetComponent<ScrollTextObject>()->ResetText("Hi");
    RunSeconds(1);
    window->SetActive(true);
    RunSeconds(2);
    // From 300, two seconds at 50 a second lead to 200; had the inactive second counted, it would
    // be 150.
    EXPECT_NEAR(getLeft(), 200, 1);
    EXPECT_EQ(label->GetLineCount(), 1);

    // Another 4.1 seconds move it by 205, just past the left edge. From then on the label must
    // cover 0 to 300 in each frame, which so short a text can only do when repeated.
    RunSeconds(4.1);
    for (int frame = 0; frame < 600; ++frame) {
        RunFrames();
        ASSERT_LE(getLeft(), 0);
        ASSERT_GE(getLeft() + label->GetPreferredWidth(), 300);
    }
}

}  // namespace
