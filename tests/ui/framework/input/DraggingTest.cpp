/*
 * Plays scripted strokes through the input module and checks what they set off: swipe callbacks in
 * the first test, and in the others the drag of a tile that lies on a scrolling shelf. The tile
 * fixture's handlers add words to one log, which Try hands back and empties. An expectation
 * therefore sees both which events came and in what order.
 */
#include "engine/input/InputModule.h"
#include "engine/input/Things.h"
#include "engine/scene/Transform.h"
#include "engine/widgets/ScrollView.h"
#include "support/PlayTest.h"
#include "ui/framework/input/ActionInputController.h"
#include "ui/framework/input/AuxBeginDrag.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/input/TileDragHandler.h"
#include "ui/framework/input/TileDropTargetSlot.h"

namespace {

using SwipeTest = PlayTest;

TEST_F(SwipeTest, OnlyAFastStraightStrokeCountsAndOnlyOnce) {
    using enum ActionInputController::ActionType;
    const auto controller = screen->AddComponent<ActionInputController>();
    std::string swipes;
    for (const auto direction : {Up, Right, Down, Left}) {
        // The letters are picked by the enum's value, so "URDL" has to keep the order of the
        // enumerators.
        controller->SetCallback(direction, {screen.Get(), [&](auto way) { swipes += "URDL"[static_cast<int>(way)]; }});
    }
    // Speed decides between the two strokes of 85: 0.05 seconds is a swipe, 0.5 is not. Slant
    // decides between 300 by 100, which counts, and 200 by 160, which does not. The stroke that
    // turns a corner reports its first direction only.
    const std::pair<const char*, const char*> cases[] = {
        {"flick 320 500 by 85 0 in 0.05", "R"},
        {"flick 320 500 by -300 100 in 0.15", "L"},
        {"flick 320 500 by 0 200 in 0.1", "U"},
        {"press 320 500 \n move by 0 -200 in 0.1 \n move by 200 0 in 0.1 \n release", "D"},
        {"flick 320 500 by 85 0 in 0.5", ""},
        {"flick 320 500 by 200 160 in 0.1", ""},
        {"tap 320 500", ""},
    };
    for (const auto& [script, expected] : cases) {
        Play(script);
        EXPECT_EQ(std::exchange(swipes, ""), expected) << script;
    }
    {
        // Nothing is compared inside this block. A swipe that got through here would stay in the
        // string and fail the last check.
        const InputLock::Bypass modalPopup;
        Play(cases[0].first);
    }
    GetInputModule().isBlocked = [] { return true; };
    Play(cases[0].first);
    EXPECT_EQ(swipes, "");
}

/// A shelf with a tile, and above it a slot that takes what is dropped on it.
class TileDragTest : public PlayTest {
protected:
    TileDragTest() {
        Show(R"({"children": [
            {"name": "slot", "class": "TileDropTargetSlot", "image": "", "box": 100, "at": [0, 300]},
            {"name": "shelf", "class": "AuxBeginDrag", "box": [300, 100], "horizontal": true, "scroll": {"row": [
                {"box": 100}, {"name": "tile", "class": "TileDragHandler", "image": "", "box": 100}, {"box": [900, 100]}
            ]}}]})");
        RunFrames();
        tile = GetThing("tile").GetComponent<TileDragHandler>();
        tile->wentBackToList.Connect(screen.Get(), [this](auto) { log += "list "; });
        tile->wentBackToSlot.Connect(screen.Get(), [this](auto) { log += "slot "; });
        GetThing("shelf").GetComponent<AuxBeginDrag>()->onBeginDrag.Connect(screen.Get(),
                                                                            [this](auto&) { log += "scroll "; });
        // Stands in for the owner of the slot: it moves the tile in, centres it and marks it as
        // equipped. This happens during the drop, so the tile then reports "slot" and not "list".
        const auto take = [this](Ref<SceneObject> slot, Ref<SceneObject> dropped) {
            log += "drop ";
            dropped->SetParent(slot);
            dropped->GetTransform().SetLocalPosition(Vec3(0));
            tile->isEquipped = true;
        };
        GetThing("slot").GetComponent<TileDropTargetSlot>()->droppedToTarget.Connect(screen.Get(), take);
    }

    std::string Try(std::string_view script) {
        Play(script);
        return std::exchange(log, "");
    }
    Vec3 GetPlace() const { return tile->GetTransform().GetPosition(); }

    Ref<TileDragHandler> tile;
    std::string log;
};

TEST_F(TileDragTest, IsPulledUpIntoASlotAndOutAgain) {
    const Vec3 start = GetPlace();
    EXPECT_EQ(Try("press tile \n move by 40 120"), "");
    EXPECT_LT(glm::distance(GetPlace(), start + Vec3(40, 120, 0)), 1);
    EXPECT_EQ(Try("release"), "list ");
    EXPECT_EQ(GetPlace(), start);
    EXPECT_EQ(Try("drag tile to slot"), "drop slot ");
    // On the shelf a sideways pull would scroll, but out of a slot it takes the tile along.
    EXPECT_EQ(Try("drag tile by 200 0"), "list ");
}

TEST_F(TileDragTest, AnyOtherDragScrollsTheShelfAndDropsNothing) {
    // The first move settles that this is a scroll, so passing over the slot later drops nothing.
    // Moving to the slot also cancels the first 60 sideways, which leaves the last 40 as the
    // offset.
    EXPECT_EQ(Try("press tile \n move by -60 0 \n move to slot \n move by -40 0 \n release"), "scroll ");
    EXPECT_NEAR(GetThing("shelf").GetComponent<ScrollView>()->GetOffset().x, 40, 5);
    EXPECT_EQ(Try("drag tile by 0 -100"), "scroll ");
}

TEST_F(TileDragTest, ALockedTileStaysWhereItIs) {
    tile->isDraggable = false;
    EXPECT_EQ(Try("drag tile to slot"), "");
    tile->isEquipped = true;
    EXPECT_EQ(Try("drag tile to slot"), "");
    EXPECT_TRUE(tile->isEquipped);
}

TEST_F(TileDragTest, ADragThatIsCutShortLeavesTheTileInItsSlot) {
    Try("drag tile to slot");
    const Vec3 start = GetPlace();
    // Play leaves the log alone, so the check after the release would also show a word logged
    // during this pull.
    Play("press tile \n move by 200 0");
    GetInputModule().isBlocked = [] { return true; };
    EXPECT_EQ(Try("release"), "slot ");
    EXPECT_EQ(GetPlace(), start);

    GetInputModule().isBlocked = nullptr;
    Play("press tile \n move by 200 0");
    // Switching the tile off in mid-drag has to end the drag as well. Afterwards the tile must be
    // back in its place, still equipped and open to touch.
    tile->GetObject().SetActive(false);
    tile->GetObject().SetActive(true);
    Play("release \n expect reachable tile");
    EXPECT_EQ(GetPlace(), start);
    EXPECT_TRUE(tile->isEquipped);
}

}  // namespace
