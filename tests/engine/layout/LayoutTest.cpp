#include "engine/layout/Layout.h"

#include "engine/layout/LayoutElement.h"
#include "engine/scene/RectTransform.h"
#include "support/SceneTest.h"

namespace {

/// Left, top, width and height, seen from the upper left corner of `root`.
Vec4 GetPlace(SceneObject& root, std::string_view name) {
    const Rect outer = root.GetRect().GetWorldRect();
    const Rect inner = root.FindByName(name)->GetRect().GetWorldRect();
    return glm::round(Vec4(inner.min.x - outer.min.x, outer.GetMax().y - inner.GetMax().y, inner.size));
}

/// Like a wrapping text: the narrower it is, the higher.
class Paragraph : public Component, public ILayoutElement {
public:
    LayoutSize GetLayoutSize(Axis axis) override {
        ++timesMeasured;
        return {.preferred = axis == Horizontal ? 1000 : 10000 / GetRect().GetSize().x};
    }

    int timesMeasured = 0;
};
COMPONENT(Paragraph);

struct ResizeWatcher : Component {
    std::function<void()> onResized;
    void OnRectChanged() override {
        if (onResized) std::exchange(onResized, nullptr)();
    }
};

using LayoutTest = SceneTest;

TEST_F(LayoutTest, PlacesChildren) {
    const struct {
        const char* what;
        const char* node;
        Vec4 placeOfB;
    } cases[] = {
        {"a row centres what does not fill it",
         R"({"box": [200, 50], "spacing": 10, "row": [{"box": [40, 20]}, {"name": "b", "box": [50, 30]}]})",
         {100, 10, 50, 30}},
        {"a column stretches across, inside its padding",
         R"({"box": [200, 100], "padding": [1, 2, 3, 4], "childAlignment": 0,
             "col": [{"box": [0, 20]}, {"name": "b", "box": [0, 30], "pivot": [1, 0]}]})",
         {1, 22, 196, 30}},
        {"flexible children share the rest",
         R"({"box": [200, 50], "row": [{"box": [40, 20]}, {"flex": 1}, {"name": "b", "flex": 3, "box": [500, 0]}]})",
         {80, 0, 120, 50}},
        {"where room is short only what can shrink does",
         R"({"box": [140, 100], "row": [{"box": [40, 20]}, {"name": "b", "class": "Paragraph"}]})",
         {40, 0, 100, 100}},
        {"too much content starts at the edge",
         R"({"box": [50, 20], "row": [{"name": "b", "box": [40, 20]}, {"box": [40, 20]}]})",
         {0, 0, 40, 20}},
        {"hidden and ignored children take no room",
         R"({"box": [200, 20], "childAlignment": 0, "spacing": 5, "row": [{"box": [40, 20], "active": false},
             {"box": [40, 20], "ignoreLayout": true}, {"name": "b", "box": [10, 20]}]})",
         {0, 0, 10, 20}},
        {"a grid wraps at its width",
         R"({"box": [110, 200], "cell": [50, 30], "spacing": 10, "childAlignment": 0,
             "grid": [{"repeat": 3}, {"name": "b"}]})",
         {60, 40, 50, 30}},
        {"heights follow widths through nested groups",
         R"({"box": [200, 999], "fitContent": "height",
             "col": [{"col": [{"class": "Paragraph"}]}, {"name": "b", "box": [0, 10]}]})",
         {0, 50, 200, 10}},
        {"a group that stretches over a laid-out child follows in the same frame",
         R"({"box": [200, 50], "row": [{"flex": 1, "children": [
             {"anchor": "fill", "row": [{"flex": 1}, {"name": "b", "box": [20, 0]}]}]}]})",
         {180, 0, 20, 50}},
    };
    for (const auto& [what, node, placeOfB] : cases) {
        const Ref<SceneObject> root = Build(node);
        RunFrames();
        const Vec4 place = GetPlace(*root, "b");
        EXPECT_EQ(place, placeOfB) << what << fmt::format(": {} {} {} {}", place.x, place.y, place.z, place.w);
    }
}

TEST_F(LayoutTest, FollowsEveryKindOfChange) {
    const Ref<SceneObject> list =
        Build(R"({"fitContent": "both", "col": [{"col": [{"repeat": 4, "name": "item$i", "box": [50, 10]}]}]})");
    const auto getHeightAfterAFrame = [&] {
        RunFrames();
        return list->GetRect().GetSize().y;
    };
    EXPECT_EQ(getHeightAfterAFrame(), 40);
    list->FindByName("item0")->SetActive(false);
    EXPECT_EQ(getHeightAfterAFrame(), 30);
    Destroy(list->FindByName("item1"));
    EXPECT_EQ(getHeightAfterAFrame(), 20);
    list->FindByName("item2")->GetRect().SetSize({50, 25});
    EXPECT_EQ(getHeightAfterAFrame(), 35);
    list->FindByName("item3")->AddComponent<LayoutElement>()->SetPreferred(Vertical, 5);
    EXPECT_EQ(getHeightAfterAFrame(), 30);
}

TEST_F(LayoutTest, LeavesCleanGroupsAlone) {
    const Ref<SceneObject> screen = Build(R"({"box": [200, 200], "children": [
        {"anchor": "fill", "col": [{"class": "Paragraph"}]},
        {"anchor": "fill", "col": [{"name": "other", "box": [10, 10]}]}]})");
    RunFrames();
    const Ref<Paragraph> paragraph = screen->GetComponentInChildren<Paragraph>();
    paragraph->timesMeasured = 0;

    screen->FindByName("other")->SetActive(false);
    screen->GetRect().SetAnchoredPosition({0, 30});
    RunFrames(2);
    EXPECT_EQ(paragraph->timesMeasured, 0);
}

TEST_F(LayoutTest, AHookInsideALayoutMayAskForLayoutAndMakeMoreOfIt) {
    constexpr std::string_view column = R"({"box": [100, 10], "col": [{"name": "cell", "box": [0, 10]}]})";
    const Ref<SceneObject> first = Build(column), second = Build(column);
    std::vector<Ref<SceneObject>> columns{first, second};
    first->FindByName("cell")->AddComponent<ResizeWatcher>()->onResized = [&] {
        for (int round = 0; round < 3; ++round) {
            for (int i = 0; i < 5; ++i) columns.push_back(Build(column));
            Layout::Update();
        }
    };
    RunFrames();
    for (const Ref<SceneObject> each : columns) EXPECT_EQ(GetPlace(*each, "cell"), Vec4(0, 0, 100, 10));
}

TEST_F(LayoutTest, PlacesAChildThatCameDuringTheLayout) {
    const Ref<SceneObject> column =
        Build(R"({"box": [100, 40], "col": [{"name": "cell", "flex": 1, "box": [100, 0]}]})");
    RunFrames();
    column->FindByName("cell")->AddComponent<ResizeWatcher>()->onResized = [&] {
        Build(R"({"name": "late", "box": [0, 10]})", column);
    };
    column->GetRect().SetSize({100, 50});
    RunFrames();
    EXPECT_EQ(GetPlace(*column, "late"), Vec4(0, 40, 100, 10));
}

TEST_F(LayoutTest, MeasuresAHiddenCellAtOnce) {
    const Ref<SceneObject> cell =
        Build(R"({"active": false, "box": [100, 0], "fitContent": "height", "col": [{"class": "Paragraph"}]})");
    Layout::RebuildNow(*cell);
    EXPECT_EQ(cell->GetRect().GetSize().y, 100);
}

}  // namespace
