/*
 * Checks that a list hides its pattern, shows copies of it and removes only those copies.
 */
#include "ui/framework/widgets/UiList.h"

#include "engine/text/Label.h"
#include "support/PlayTest.h"

namespace {

using UiListTest = PlayTest;

TEST_F(UiListTest, ShowsCopiesOfItsHiddenPatternAndClearsOnlyThose) {
    UiList<Label> list(Show(R"({"name": "item", "label": "a"})")->GetComponent<Label>(), screen);
    Play("expect gone item");
    const Ref<Label> first = list.Create();
    list.Create()->SetText("b");
    Play("expect text item[0] a \n expect text item[1] b");

    // One copy is destroyed behind the list's back, and Clear has to cope with that.
    Destroy(first->GetObject());
    list.Clear();
    EXPECT_TRUE(list.items.empty());
    // The child that remains is the pattern.
    EXPECT_EQ(screen->GetChildren().size(), 1);
}

}  // namespace
