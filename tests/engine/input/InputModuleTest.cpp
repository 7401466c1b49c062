#include "engine/input/InputModule.h"

#include <gmock/gmock.h>

#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "engine/input/Things.h"
#include "engine/scene/Component.h"
#include "support/PlayTest.h"

using testing::ElementsAre;

namespace {

std::string heardInput;

void Hear(const Component& component, std::string_view what, const PointerEvent& event) {
    heardInput += fmt::format("{}.{}{} ", component.GetObject().GetName(), what, event.cancelled ? "!" : "");
}

class PressProbe : public Component, public IPressHandler, public IClickHandler, public IHoldHandler {
public:
    void OnPointerDown(PointerEvent& event) override { Hear(*this, "down", event); }
    void OnPointerUp(PointerEvent& event) override { Hear(*this, "up", event); }
    void OnPointerClick(PointerEvent& event) override { Hear(*this, fmt::format("click{}", event.clickCount), event); }
    void OnPointerHold(PointerEvent& event) override { Hear(*this, "hold", event); }
};
COMPONENT(PressProbe);

class DragProbe : public Component, public IDragHandler, public IDropHandler {
public:
    void OnBeginDrag(PointerEvent& event) override { Hear(*this, "begin", event); }
    void OnEndDrag(PointerEvent& event) override { Hear(*this, "end", event); }
    void OnDrop(PointerEvent& event) override { Hear(*this, "drop", event); }
};
COMPONENT(DragProbe);

class InputModuleTest : public PlayTest {
protected:
    InputModuleTest() {
        Show(R"({"name": "List", "class": "DragProbe", "children": [
            {"name": "Tile", "class": "PressProbe", "children": [{"name": "Icon", "class": "HitArea"}]}]})");
        Show(R"({"name": "Slot", "components": ["HitArea", "DragProbe"], "at": [200, 0]})");
    }

    std::string Listen(std::string_view script) {
        heardInput.clear();
        Play(script);
        return heardInput;
    }
};

}  // namespace

TEST_F(InputModuleTest, GesturesGoToTheNearestHandlerOfTheirKind) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"tap Icon \n tap Icon", "Tile.down Tile.up Tile.click1 Tile.down Tile.up Tile.click2 "},
        {"drag Icon by 9 0 in 0.1", "Tile.down Tile.up Tile.click1 "},
        {"drag Icon to Slot", "Tile.down List.begin Tile.up Slot.drop List.end "},
        {"hold Icon 1.2", "Tile.down Tile.hold Tile.up "},
    };
    for (const auto& [script, expected] : cases) {
        RunSeconds(0.3);
        EXPECT_EQ(Listen(script), expected) << script;
    }
    EXPECT_EQ(GetInputModule().GetLastPressedName(), "Tile");
}

TEST_F(InputModuleTest, TheGateCancelsWhatIsInProgressAndNothingOfItComesBack) {
    const std::pair<std::string_view, std::string_view> cases[] = {{"press Icon", "Tile.up! "},
                                                                   {"press Icon \n move to Slot", "List.end! "}};
    for (const auto& [script, expected] : cases) {
        Play(script);
        GetInputModule().isBlocked = [] { return true; };
        EXPECT_EQ(Listen("frames 1"), expected);
        EXPECT_EQ(Listen("release \n tap 320 569 \n press 320 569"), "");
        GetInputModule().isBlocked = nullptr;
        EXPECT_EQ(Listen("wait 1 \n release"), "");
    }
}

TEST_F(InputModuleTest, ASecondFingerCountsOnlyWithMultiTouch) {
    for (const bool allowed : {false, true}) {
        GetInputModule().allowMultiTouch = allowed;
        Play("press Slot");
        GetInput().ReportTouch(5, TouchPhase::Began, {320, 569});
        GetInput().ReportTouch(5, TouchPhase::Ended, {320, 569});
        EXPECT_EQ(Listen("frames 2 \n release"), allowed ? "Tile.down Tile.up Tile.click1 " : "");
    }
}

TEST_F(InputModuleTest, WhatIsDestroyedUnderAFingerHearsNoMore) {
    Play("press Icon");
    Destroy(GetThing("List"));
    EXPECT_EQ(Listen("move by 50 0 \n release"), "");
}

TEST_F(InputModuleTest, CollidersAreHitBehindTheCanvasesNearestFirst) {
    Build(R"({"class": "Camera", "at": [0, 0, 10]})");
    const auto far = Build(R"({"name": "Far", "components": ["BoxCollider", "PressProbe"], "scale": [6, 6, 1]})");
    const auto near = Build(R"({"class": "BoxCollider", "at": [0, 0, 3], "turn": [0, 30, 0]})");
    EXPECT_THAT(FindHits({320, 569}), ElementsAre(Ref(GetThing("Icon")), near, far));
    EXPECT_EQ(Listen("tap Far at 0.5 0.9"), "Far.down Far.up Far.click1 ");
    EXPECT_THAT(FindHits({320, 1100}), ElementsAre());
}
