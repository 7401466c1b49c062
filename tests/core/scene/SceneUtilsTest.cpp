/*
 * Builds small scenes from JSON text and checks the helpers that search, place, copy and measure
 * objects, along with the frame rate recorder. The searches differ in whether they see inactive
 * objects and how far down they look, so one tree with an inactive and a deeper active match tells
 * them apart. Layout and camera cases compare positions worked out by hand. The recorder is driven
 * by frames of chosen length, which makes its statistics exact.
 */
#include "core/scene/SceneUtils.h"

#include "core/motion/QelSpring.h"
#include "core/scene/FPSRecorder.h"
#include "core/scene/RectUtils.h"
#include "engine/app/Frame.h"
#include "engine/canvas/Image.h"
#include "engine/rendering/Camera.h"
#include "support/SceneTest.h"

using namespace EngineUtils;

namespace {

using SceneUtilsTest = SceneTest;

TEST_F(SceneUtilsTest, SearchesDifferInWhatTheyPassOver) {
    const Ref<SceneObject> ring = Build(R"({"name": "Ring", "children": [
        {"name": "Rope", "active": false, "class": "QelSpring"},
        {"name": "Post", "children": [{"name": "RopeEnd", "class": "QelSpring", "springConstant": 7}]}]})");
    const Ref<SceneObject> ropeEnd = ring->FindByName("RopeEnd");

    // This search includes the inactive Rope, and a part of the name is enough for a match.
    EXPECT_THAT(FindChildrenContains(*ring, "Rope"), testing::ElementsAre(ring->FindByName("Rope"), ropeEnd));
    // With true the search goes below Ring and passes over the inactive Rope, so it ends at
    // RopeEnd with its 7. With false it stays at Ring, which has no spring, and throws.
    EXPECT_EQ(FindSceneObject<QelSpring>("Ring", true).springConstant, 7);
    EXPECT_ANY_THROW(FindSceneObject<QelSpring>("Ring", false));
    EXPECT_ANY_THROW(FindSceneObject("Rope"));
    EXPECT_EQ(FindParentGameObjectInHierarchy(ropeEnd, "Post"), ropeEnd->GetParent());
    EXPECT_FALSE(FindParentGameObjectInHierarchy(ropeEnd, "Ring"));

    const Ref<SceneObject> other = Build(R"({"class": "QelSpring"})");
    CopyComponentInChildren<QelSpring>(*ring, *other);
    EXPECT_EQ(other->GetComponent<QelSpring>()->springConstant, 7);
}

TEST_F(SceneUtilsTest, RectanglesArePlacedMeasuredAndFitted) {
    const Ref<SceneObject> canvas = Build(R"({"canvas": 0, "children": [{"name": "Tip", "box": [100, 50]}]})");
    const Ref<SceneObject> tip = canvas->FindByName("Tip");
    SetLeftTopPosition(tip->GetRect(), {-300, 559});
    EXPECT_EQ(GetScreenRect(tip->GetRect()), (Rect{{20, 10}, {100, 50}}));
    // The height grows from 50 to 75, by 25. The width gets the same 25, and 125 / 100 is 1.25, so
    // the border is equally thick on both axes.
    EXPECT_EQ(StrokeScaleViaScale(tip->GetRect(), 1.5f, true), Vec2(1.25f, 1.5f));

    Image& image = *tip->AddComponent<Image>();
    image.SetSprite(std::make_shared<Sprite>(
        "wide", R"(<svg xmlns="http://www.w3.org/2000/svg" width="200" height="100"/>)", SpriteSlices()));
    // The picture is twice as wide as high. Fitted inside 50 by 50 it becomes 50 by 25; with false
    // it covers the box instead, at 100 by 50.
    FixImageAspect(image, {50, 50});
    EXPECT_EQ(tip->GetRect().GetSize(), Vec2(50, 25));
    FixImageAspect(image, {50, 50}, false);
    EXPECT_EQ(tip->GetRect().GetSize(), Vec2(100, 50));
}

TEST_F(SceneUtilsTest, CopiesGetAPoseAndANameOfTheirOwn) {
    const Ref<SceneObject> tile = Build(R"({"at": [1, 2, 3], "scale": 2})");
    const Ref<SceneObject> shelf = Build(R"({"at": [10, 0, 0]})");
    std::vector copies{InstantiateAt(tile, shelf, {0, 5, 0}), InstantiateAt(nullptr, shelf)};
    // The offset counts from the shelf: 10 + 0 and 0 + 5. The tile's own position is not carried
    // over, but its scale is.
    EXPECT_EQ(copies[0]->GetTransform().GetPosition(), Vec3(10, 5, 0));
    EXPECT_EQ(copies[0]->GetTransform().GetLocalScale(), tile->GetTransform().GetLocalScale());
    EXPECT_NE(InstantiateWithUniqueID(*tile, "Tile")->GetName(), InstantiateWithUniqueID(*tile, "Tile")->GetName());

    // Empties the list and also removes the objects themselves from the shelf.
    ClearSceneObjectList(copies);
    EXPECT_TRUE(copies.empty() && shelf->GetChildren().empty());
}

TEST_F(SceneUtilsTest, APointKeepsItsPlaceOnTheScreenFromCameraToCamera) {
    const Ref<Camera> left = Build(R"({"class": "Camera", "at": [0, 0, 100]})")->GetComponent<Camera>();
    const Ref<Camera> right = Build(R"({"class": "Camera", "at": [500, 0, 100]})")->GetComponent<Camera>();
    // The right camera stands 500 further along x, so the point that it shows at the same spot is
    // at 503. The tolerance leaves room for rounding on the way through the screen.
    EXPECT_LT(glm::distance(ConvertFromCameraCoordinates(right, left, {3, 4, 0}), Vec3(503, 4, 0)), 0.1f);
    EXPECT_EQ(ConvertFromCameraCoordinates(right, nullptr, {3, 4, 0}), Vec3(3, 4, 0));
}

TEST_F(SceneUtilsTest, FrameRateIsReportedWithoutPausedFrames) {
    const auto recorder = SceneObject::Create("Recorder")->AddComponent<FPSRecorder>();
    std::vector<FrameRateReport> reports;
    recorder->reported.Connect(recorder.Get(), [&](const FrameRateReport& report) { reports.push_back(report); });

    RunFrame(1.0 / 30);
    // One sample is too few for a report, and it is kept, not reset: the later report counts it.
    recorder->RecordAndReset();
    Hold pause = World::GetClock().HoldTimeScale(0);
    // Time stands still during this long frame, so it must not count as a rate of one frame a
    // second.
    RunFrame(1);
    pause.Release();
    for (const double rate : {60, 30, 60}) RunFrame(1 / rate);
    recorder->RecordAndReset();

    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].samples, 4);
    EXPECT_NEAR(reports[0].average, 45, 0.01);
    EXPECT_NEAR(reports[0].low, 30, 0.01);
    // The samples are 30, 60, 30 and 60. Each is 15 from the average of 45, and the root of 4 *
    // 225 / 3 is 17.32.
    EXPECT_NEAR(reports[0].standardDeviation, 17.32, 0.01);

    // A report also comes by itself once enough time has passed, without a call to RecordAndReset.
    RunSeconds(61);
    EXPECT_EQ(reports.size(), 2u);
}

}  // namespace
