/*
 * Paints small scenes into a real window and compares single pixels with plain colours, so that
 * order, clearing, light and views are tested by what a player would see. A test builds squares,
 * sprites or canvases in front of the fixture's camera, and PaintAndLook runs a frame, paints the
 * window and reads one pixel back. The camera stands at z 100 and looks towards lower z, so of two
 * things the one with the higher z is nearer.
 */
#include "engine/rendering/ScenePainter.h"

#include "engine/graphics/Bitmap.h"
#include "engine/graphics/Display.h"
#include "engine/graphics/RenderQuality.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/graphics/Shader.h"
#include "engine/rendering/AboveFader.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/CameraView.h"
#include "engine/rendering/MeshRenderer.h"
#include "engine/templates/Templates.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"
#include "support/TestWindow.h"

namespace {

constexpr Pixel red{255, 0, 0, 255};
constexpr Pixel green{0, 255, 0, 255};
constexpr Pixel blue{0, 0, 255, 255};
constexpr Pixel black{0, 0, 0, 255};

/// Its camera sees one unit of the world as one unit of the screen.
struct ScenePainterTest : SceneTest {
    ScenePainterTest() { OpenTestWindow(); }

    /// A square of 200 units in one colour.
    static Ref<SceneObject> AddSquare(std::string_view color, std::string_view keys,
                                      std::string_view blend = "Opaque") {
        return Build(fmt::format(R"({{"class": "MeshRenderer", "mesh": "Quad", "scale": 200, {}, "materials": [
            {{"shader": "toon", "blend": "{}", "properties": {{"tint": "{}", "shade": 1}}}}]}})",
                                 keys, blend, color));
    }

    // Each call also moves the world on by a frame, so two calls in a row can differ. The offset
    // counts upwards from the middle while the bitmap's rows count downwards, hence the -1: {10,
    // 10} is right of and above the middle.
    static Pixel PaintAndLook(Int2 fromCenter = Int2(0)) {
        RunFrames();
        WorldService<ScenePainter>().PaintWindow();
        const Int2 size = Display::shortestSize;
        return RenderTexture::ReadWindowPixels(size).At(size / 2 + fromCenter * Int2(1, -1));
    }

    Ref<Camera> camera = Build(R"({"class": "Camera", "at": [0, 0, 100], "orthographic": true,
        "orthographicSize": 569, "background": "#000"})")
                             ->GetComponent<Camera>();
};

TEST_F(ScenePainterTest, TheNearestSolidThingOfTheCamerasLayersShows) {
    AddSquare("#f00", R"("at": [0, 0, 10], "layer": 3)");
    const Ref<SceneObject> far = AddSquare("#0f0", R"("at": [0, 0, 0])");
    EXPECT_EQ(PaintAndLook(), red);
    // Mask 1 holds just layer 0, so the nearer square on layer 3 drops out and the one behind it
    // shows.
    camera->cullingMask = 1;
    EXPECT_EQ(PaintAndLook(), green);
    far->SetActive(false);
    EXPECT_EQ(PaintAndLook(), black);
}

TEST_F(ScenePainterTest, SeeThroughThingsAreDrawnFromBackToFrontUnlessOrdered) {
    // The tints are fully opaque, so the pixel shows whichever see-through square was drawn last.
    // The nearest is built first: plain build order would leave green on top.
    AddSquare("#f00", R"("at": [0, 0, 10])", "Alpha");
    const Ref<SceneObject> far = AddSquare("#0f0", R"("at": [0, 0, 5])", "Alpha");
    AddSquare("#00f", R"("at": [0, 0, 0])");
    EXPECT_EQ(PaintAndLook(), red);
    // A higher sorting order beats distance: green is now drawn after red although it lies behind
    // it.
    far->GetComponent<Renderer>()->SetSortingOrder(1);
    EXPECT_EQ(PaintAndLook(), green);
}

TEST_F(ScenePainterTest, ACameraOfHigherDepthClearsOnlyItsViewport) {
    camera->depth = 1;
    // The upper right quarter. The second camera has no depth of its own set and paints the whole
    // window blue before this one.
    camera->viewport = {{0.5f, 0.5f}, {0.5f, 0.5f}};
    Build(R"({"class": "Camera", "background": "#00f"})");
    EXPECT_EQ(PaintAndLook({10, 10}), black);
    // Just below the viewport the blue must have survived the clearing.
    EXPECT_EQ(PaintAndLook({10, -10}), blue);
}

TEST_F(ScenePainterTest, ALightBrightensTheSideThatFacesIt) {
    const Ref<SceneObject> square = AddSquare("#f00", R"("at": [0, 0, 0])");
    square->GetComponent<MeshRenderer>()->EditMaterial().Set("shade", 0.0f);
    // Turned by 180 degrees, this light falls on the back of the square, so the side towards the
    // camera stays dark.
    Build(R"({"class": "Light", "turn": [0, 180, 0]})");
    EXPECT_EQ(PaintAndLook(), black);
    Build(R"({"class": "Light", "at": [0, 0, 20], "range": 60})");
    EXPECT_EQ(PaintAndLook(), red);
    // This place is still on the square, which reaches 100 to each side, but about 82 units from
    // the light (80 across, 20 in depth) and so beyond its range of 60.
    EXPECT_EQ(PaintAndLook({80, 0}), black);
}

TEST_F(ScenePainterTest, EditingAMaterialLeavesTheCopiesOfTheObjectAlone) {
    const Ref<MeshRenderer> original = AddSquare("#f00", R"("at": [0, 0, 0])")->GetComponent<MeshRenderer>();
    const Ref<MeshRenderer> copy = Instantiate(*original);
    // Editing has to give the copy a material of its own before the write, or the original would
    // turn green as well.
    copy->EditMaterial().Set("tint", Color{0, 1, 0});
    EXPECT_EQ(PaintAndLook(), green);
    EXPECT_EQ(original->GetMaterial().Get<Color>("tint"), (Color{1, 0, 0}));
    EXPECT_TRUE(copy->GetMaterial().HasProperty("shade"));
    EXPECT_FALSE(copy->GetMaterial().HasProperty("gloss"));
}

TEST_F(ScenePainterTest, ABrokenShaderIsLoggedAndTheRestIsDrawn) {
    const Ref<SceneObject> broken = AddSquare("#f00", R"("name": "Broken")");
    // The source cannot be compiled. The broken square stays in front of the green one, so green
    // shows only if the broken one is left out and painting goes on.
    broken->GetComponent<MeshRenderer>()->EditMaterial().SetShader(std::make_shared<Shader>("wrong", "nonsense"));
    AddSquare("#0f0", R"("at": [0, 0, -5])");
    const LogCapture log;
    EXPECT_EQ(PaintAndLook(), green);
    // Exactly one error, which names both the object and the shader so that the culprit can be
    // found.
    EXPECT_THAT(log.errors,
                testing::ElementsAre(testing::AllOf(testing::HasSubstr("Broken"), testing::HasSubstr("wrong"))));
}

TEST_F(ScenePainterTest, ADisabledCameraRendersIntoItsTextureOnDemand) {
    AddSquare("#f00", R"("at": [0, 500, 0])");
    camera->SetEnabled(false);
    // The camera sees 1138 units of height, which 64 rows show at about 17.8 units each. Row 3
    // therefore looks at a height of about 507, inside the square that reaches from 400 to 600;
    // row 60 looks far below it.
    camera->target = std::make_shared<RenderTexture>(Int2(64), RenderTexture::Settings{.samples = 4});
    camera->Render();
    const Bitmap picture = camera->target->ReadPixels();
    EXPECT_EQ(picture.At({32, 3}), red);
    EXPECT_EQ(picture.At({32, 60}), black);
}

TEST_F(ScenePainterTest, AViewShowsItsCameraWhereTheCamerasScreenPointsSay) {
    AddSquare("#f00", R"("at": [0, 400, 0])");
    const Ref<SceneObject> canvas = Build(R"({"canvas": 0})");
    Build(R"({"class": "CameraView", "box": [200, 200], "at": [100, 200]})", canvas)
        ->GetComponent<CameraView>()
        ->SetCamera(camera);
    RunFrames();
    // The view is 200 high and shows 569 units on either side of its middle, so a height of 400
    // becomes 400 / 569 * 100, about 70, above the view's own middle at 200: 270.
    const Int2 seenAt = Vec2(camera->WorldToScreenPoint({0, 400, 0})) - Display::shortestSize / 2.0f;
    EXPECT_EQ(seenAt, Int2(100, 270));
    EXPECT_EQ(PaintAndLook(seenAt), red);
    // This is the same distance below the view's middle, where red would show if the picture were
    // upside down.
    EXPECT_EQ(PaintAndLook({100, 130}), black);
}

TEST_F(ScenePainterTest, ASpreadViewShowsOnlyWholePicturesAndNoStaleOneAfterItWasCovered) {
    // With this on, a view's picture may take more than one frame to finish, and until then the
    // last whole one has to stay.
    WorldService<RenderQuality>().spreadsViews = true;
    AddSquare("#f00", R"("at": [0, 0, 0])");
    const Ref<SceneObject> near = AddSquare("#0f0", R"("at": [0, 0, 10])");
    const Ref<SceneObject> canvas = Build(R"({"canvas": 0, "children": [{"class": "CameraView", "box": 300},
        {"name": "Cover", "image": "", "color": "#00f", "box": 400, "active": false}]})");
    canvas->GetComponentInChildren<CameraView>()->SetCamera(camera);
    for (int frame = 0; frame < 3; ++frame) EXPECT_EQ(PaintAndLook(), green) << frame;

    near->SetActive(false);
    // The change is not ready in the first frame, so the old whole picture is still shown instead
    // of a half-made one.
    EXPECT_EQ(PaintAndLook(), green);
    EXPECT_EQ(PaintAndLook(), red);

    canvas->FindByName("Cover")->SetActive(true);
    // Changes the scene while the view is hidden, so that the red picture it last showed is out of
    // date.
    near->SetActive(true);
    EXPECT_EQ(PaintAndLook(), blue);
    canvas->FindByName("Cover")->SetActive(false);
    // The first frame after the cover has gone must already be right: red here would be the stale
    // picture.
    EXPECT_EQ(PaintAndLook(), green);
}

TEST_F(ScenePainterTest, ASpriteFacesTheCameraAndHidesBehindSolidThings) {
    AddSquare("#f00", R"("at": [100, 0, 10])");
    // A turn of 90 degrees would show the sprite edge-on, as nothing, if it did not face the
    // camera by itself. It reaches from -50 to 50 and the nearer red square starts at 0, so they
    // overlap on the right half.
    Build(R"({"canvas": 0, "children": [
        {"class": "SpriteRenderer", "turn": [0, 90, 0], "image": "", "color": "#0f0", "box": [100, 100]}]})");
    EXPECT_EQ(PaintAndLook({-20, 0}), green);
    EXPECT_EQ(PaintAndLook({20, 0}), red);
}

TEST_F(ScenePainterTest, AFlaggedSubtreeRisesAboveTheFaderAndSinksAgain) {
    const Ref<SceneObject> square = AddSquare("#f00", R"("at": [0, 300, 0])");
    const Ref<SceneObject> screen = Build(R"({"canvas": 0, "children": [
        {"name": "Tile", "children": [{"image": "", "color": "#0f0", "box": [100, 100]}]}]})");
    // Plays the fader: solid blue over the whole screen, above everything without the flag.
    Build(R"({"canvas": 99, "children": [{"image": "", "color": "#00f", "anchor": "fill"}]})");

    // One thing of the world and one of a canvas. Tile draws nothing itself, so its flag has to
    // reach its child.
    const std::tuple<Ref<SceneObject>, Int2, Pixel> cases[] = {{square, {0, 300}, red},
                                                               {screen->FindByName("Tile"), {0, 0}, green}};
    for (const auto& [object, place, color] : cases) {
        const Ref<AboveFader> flag = object->AddComponent<AboveFader>();
        EXPECT_EQ(PaintAndLook(place), color);
        Destroy(flag);
        // Without the flag the fader must cover the object again by the next painting.
        EXPECT_EQ(PaintAndLook(place), blue);
    }
}

}  // namespace
