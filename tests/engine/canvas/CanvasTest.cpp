/*
 * Builds canvases from JSON and checks them in two ways: by asking which graphics lie under a
 * point, and by painting the window and reading single pixels back. Points are given from the
 * middle of the screen with y upwards, and the fixture's helpers turn them into screen or picture
 * positions. Painting needs no frame of the scene, so a change has to show in the very next
 * picture. Further tests look at draw calls and at what is left out because something covers it.
 */
#include "engine/canvas/Canvas.h"

#include "engine/canvas/CanvasBatch.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/Sprite.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/graphics/Display.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"
#include "engine/rendering/ScenePainter.h"
#include "engine/scene/RectTransform.h"
#include "support/SceneTest.h"
#include "support/TestWindow.h"

namespace {

const Vec2 screenCenter = Display::shortestSize / 2.0f;

/// Red and green above, blue and half-transparent white below.
Bitmap MakeQuarters() {
    const Int2 quarter(8);
    // Colours are already multiplied by their alpha, so half-transparent white is 128 in all
    // channels and shows as 128 on black.
    Bitmap bitmap(quarter * 2, {128, 128, 128, 128});
    bitmap.Paste(Bitmap(quarter, {255, 0, 0, 255}), {0, 0});
    bitmap.Paste(Bitmap(quarter, {0, 255, 0, 255}), {quarter.x, 0});
    bitmap.Paste(Bitmap(quarter, {0, 0, 255, 255}), {0, quarter.y});
    return bitmap;
}

class CanvasTest : public SceneTest {
protected:
    static std::string GetHitNames(Vec2 world) {
        std::vector<CanvasHit> hits;
        // Hits come from front to back, so the order of the letters is the order of depth.
        Canvas::Raycast(screenCenter + world, hits);
        std::string names;
        for (const CanvasHit& hit : hits) names += hit.graphic->GetObject().GetName();
        return names;
    }

    /// On a canvas that is black all over.
    static Ref<SceneObject> BuildScreen(std::string_view nodes) {
        // The nodes go in as an argument, so their braces need no doubling; only those of the
        // frame around them do.
        return Build(
            fmt::format(R"({{"canvas": 0, "image": "", "color": "#000", "name": "", "children": [{}]}})", nodes));
    }

    static void ExpectDrawn(Vec2 world, Vec3 color) {
        OpenTestWindow();
        WorldService<ScenePainter>().PaintWindow();
        const Bitmap picture = RenderTexture::ReadWindowPixels(Display::GetWindowSize());
        // Rows of a bitmap count downwards, so y is subtracted.
        const Pixel pixel = picture.At(Int2(screenCenter.x + world.x, screenCenter.y - world.y));
        // Leaves room for rounding in blending and scaling, a few steps out of 255.
        EXPECT_LT(glm::distance(Vec3(pixel.r, pixel.g, pixel.b), color), 4)
            << fmt::format("drawn: {} {} {}", pixel.r, pixel.g, pixel.b);
    }

    // Looks at one point in each quarter; the reach must stay within half the size of the picture.
    static void ExpectQuarters(float reach) {
        ExpectDrawn({-reach, reach}, {255, 0, 0});
        ExpectDrawn({reach, reach}, {0, 255, 0});
        ExpectDrawn({-reach, -reach}, {0, 0, 255});
        ExpectDrawn({reach, -reach}, Vec3(128));
    }
};

TEST_F(CanvasTest, ShowsAPictureAgainWhosePixelsWereDroppedWhileItHadFaded) {
    const Ref<SceneObject> screen = BuildScreen(R"({"image": "gems/red#fill", "box": 600})");
    const Ref<Image> picture = screen->GetChildren().front()->GetComponent<Image>();
    // Stays faded for two rounds, so that the release also runs when the pixels have not been used
    // since the one before. The last round needs them again.
    for (const bool isShown : {true, false, false, true}) {
        picture->SetAlpha(isShown);
        ExpectDrawn({0, 0}, isShown ? Vec3(0xf0, 0x32, 0x3c) : Vec3(0));
        Sprite::ReleaseUnused();
    }
}

TEST_F(CanvasTest, FindsWhatLiesUnderAPointFromFrontToBack) {
    // All cases ask at x = 20. A box of 50 reaches to 25 and is hit, one of 10 reaches only to 5,
    // and padding of 20 brings it to 25. Later siblings lie in front unless a canvas order says
    // otherwise, and a sorting layer outweighs the order: -5 in "UI Menus" beats 9. Fading to zero
    // does not stop hits, while a group that blocks none also covers a canvas inside it.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"name": "a", "image": "", "box": 50}, {"name": "b", "image": "", "box": 50})", "ba"},
        {R"({"name": "a", "image": "", "box": 50, "canvas": 1}, {"name": "b", "image": "", "box": 50})", "ab"},
        {R"({"name": "a", "image": "", "box": 50, "canvas": -5, "sortingLayer": "UI Menus"},
            {"name": "b", "image": "", "box": 50, "canvas": 9})",
         "ab"},
        {R"({"name": "a", "image": "", "box": 50, "raycastTarget": false})", ""},
        {R"({"name": "a", "image": "", "box": 10})", ""},
        {R"({"name": "a", "image": "", "box": 10, "hitPadding": 20})", "a"},
        {R"({"name": "a", "image": "", "box": [4, 50], "turn": 90})", "a"},
        {R"({"name": "a", "image": "", "box": 50, "scale": 0})", ""},
        {R"({"mask": true, "box": 10, "children": [{"name": "a", "image": "", "box": 50}]})", ""},
        {R"({"class": "Canvas", "hitTesting": false, "children": [{"name": "a", "image": "", "box": 50}]})", ""},
        {R"({"groupAlpha": 0, "children": [{"name": "a", "image": "", "box": 50}]})", "a"},
        {R"({"groupAlpha": 1, "blocksRaycasts": false,
             "children": [{"name": "a", "image": "", "box": 50, "canvas": 1}]})",
         ""},
    };
    for (const auto& [nodes, expected] : cases) {
        const Ref<SceneObject> screen = BuildScreen(nodes);
        // The black ground fills the screen and would otherwise be hit in every case.
        screen->GetComponent<Image>()->SetRaycastTarget(false);
        EXPECT_EQ(GetHitNames({20, 0}), expected) << nodes;
        // A screen left standing would add its letters to the next case.
        Destroy(screen);
    }
}

TEST_F(CanvasTest, IsSeenAndHitThroughItsCamera) {
    Build(R"({"children": [{"name": "eye", "class": "Camera", "at": [100, 0, 10], "orthographic": true,
                            "orthographicSize": 284.5},
        {"canvas": 0, "camera": "eye", "children": [{"name": "a", "image": "", "color": "#fff", "box": 10, "at": [150, 0]}]}]})");
    // The image is 50 to the right of the camera and is seen 100 pixels from the middle, as this
    // camera shows each unit as two pixels. At 150, where it would be without the camera, there is
    // nothing.
    EXPECT_EQ(GetHitNames({100, 0}), "a");
    EXPECT_EQ(GetHitNames({150, 0}), "");
    ExpectDrawn({100, 0}, Vec3(255));
    ExpectDrawn({150, 0}, Vec3(0));
}

TEST_F(CanvasTest, DrawsColoursEffectsAndClips) {
    // The grey is weighted by brightness: 0.299 * 240 + 0.587 * 50 + 0.114 * 60 is 108. Two groups
    // of 0.5 multiply across the inner canvas, leaving 64 of 255. Masks of 30 and 50 reach to 15
    // and 25, so the point at 20 lies outside the first and inside the second.
    const std::pair<const char*, Vec3> cases[] = {
        {R"({"image": "", "box": 50, "color": "#ff000080"})", {128, 0, 0}},
        {R"({"image": "shapes/badge", "box": 100})", {0xf0, 0x32, 0x3c}},
        {R"({"image": "shapes/badge", "box": 100, "effect": "Grey"})", Vec3(108)},
        {R"({"image": "shapes/disc", "box": 100, "effect": "Red"})", {244, 73, 73}},
        {R"({"image": "shapes/badge", "box": 100, "flash": 1})", Vec3(255)},
        {R"({"image": "", "box": 50, "color": "#f00"}, {"image": "", "box": 50, "color": "#00f", "additive": true})",
         {255, 0, 255}},
        {R"({"groupAlpha": 0.5, "children": [{"canvas": 1, "groupAlpha": 0.5, "image": "", "color": "#fff"}], "box": 50})",
         Vec3(64)},
        {R"({"mask": true, "box": 30, "children": [{"image": "", "color": "#fff", "box": 100}]})", Vec3(0)},
        {R"({"mask": true, "box": 50, "children": [{"image": "", "color": "#fff", "box": 100}]})", Vec3(255)},
    };
    for (const auto& [nodes, color] : cases) {
        SCOPED_TRACE(nodes);
        const Ref<SceneObject> screen = BuildScreen(nodes);
        ExpectDrawn({20, 0}, color);
        Destroy(screen);
    }
}

TEST_F(CanvasTest, DrawsATextureOrAPartOfItTheRightWayUp) {
    const auto image = BuildScreen(R"({"class": "RawImage", "box": 100})")->GetComponentInChildren<RawImage>();
    // Without a texture nothing is drawn, and the black ground shows.
    ExpectDrawn({25, 25}, Vec3(0));
    Bitmap flipped = MakeQuarters();
    flipped.FlipRows();
    // Holds the same picture with its rows in reverse and says so in its settings, so both
    // textures must look alike on the screen.
    const auto bottomUp = std::make_shared<Texture>(flipped.GetSize(), Texture::Settings{.bottomUp = true});
    bottomUp->Write(flipped);
    for (const auto& texture : {std::make_shared<Texture>(MakeQuarters()), bottomUp}) {
        image->SetTexture(texture);
        image->SetUvRect({{0, 0}, {1, 1}});
        ExpectQuarters(25);
        // Start and size of the part, counted from the lower left: the upper right quarter, whose
        // green now fills the image and also shows where blue was.
        image->SetUvRect({{0.5f, 0.5f}, {0.5f, 0.5f}});
        ExpectDrawn({-25, -25}, {0, 255, 0});
    }
}

TEST_F(CanvasTest, DrawsAPngLargerAndSmallerThanItIs) {
    const TemporaryFolder folder;
    MakeQuarters().SavePng(folder.GetPath() / "quarters.png");
    const auto image = BuildScreen(R"({"name": "a", "image": "", "color": "#fff", "box": 100})")
                           ->FindByName("a")
                           ->GetComponent<Image>();
    image->SetSprite(Sprite::FromFile(folder.GetPath() / "quarters.png"));
    ExpectQuarters(25);
    // Half the size of the 16-pixel picture. Each quarter is then 4 wide, and a reach of 2 meets
    // its middle.
    image->GetRect().SetSize(Vec2(8));
    ExpectQuarters(2);
}

TEST_F(CanvasTest, AMaterialDrawsOnlyItsOwnGraphic) {
    // The neighbours come before and after the dyed image, so the usual drawing must be taken up
    // again once the material is done.
    const Ref<SceneObject> screen = BuildScreen(R"(
        {"image": "", "box": 50, "at": [-100, 0], "color": "#00f"},
        {"name": "own", "image": "", "box": 50, "color": "#ffffff80"},
        {"image": "", "box": 50, "at": [100, 0], "color": "#00f"})");
    // The inputs uv and color must match the outputs of the shared vertex shader, or the program
    // does not link.
    const auto material =
        std::make_shared<Material>(std::make_shared<Shader>("dyed", Shader::ReadSource("canvas-vertex.glsl") + R"(
        #ifdef FRAGMENT
        uniform sampler2D pictures;
        uniform sampler2D pattern;
        uniform vec4 dye;
        in vec2 uv;
        in vec4 color;
        out vec4 result;
        void main() { result = texture(pictures, uv) * texture(pattern, uv) * color * dye; }
        #endif
    )"));
    material->Set("pattern", std::make_shared<Texture>(Bitmap(Int2(1), {255, 255, 0, 255})));
    material->Set("dye", Color{1, 0, 1, 1});
    screen->FindByName("own")->GetComponent<Image>()->SetMaterial(material);
    // Yellow pattern times magenta dye leaves red, and the image's half alpha makes it 128.
    ExpectDrawn({0, 0}, {128, 0, 0});
    ExpectDrawn({-100, 0}, {0, 0, 255});
    ExpectDrawn({100, 0}, {0, 0, 255});
    // Changes the material alone; the image is not touched, yet the next picture must be green,
    // the part that yellow and cyan share.
    material->Set("dye", Color{0, 1, 1, 1});
    ExpectDrawn({0, 0}, {0, 128, 0});
}

TEST_F(CanvasTest, ShowsEveryChangeInTheNextPicture) {
    // The dot has a canvas of its own below the group, so moving and fading the group has to reach
    // across canvases. Each change follows a painted picture, which shows that nothing kept from
    // that picture goes stale.
    const Ref<SceneObject> screen = BuildScreen(
        R"({"name": "group", "groupAlpha": 1, "children": [{"name": "dot", "canvas": 1, "image": "", "color": "#fff", "box": 10}]})");
    const Ref<SceneObject> group = screen->FindByName("group");
    const Ref<Image> dot = screen->FindByName("dot")->GetComponent<Image>();
    ExpectDrawn({0, 0}, Vec3(255));
    dot->SetColor({0, 1, 0, 1});
    ExpectDrawn({0, 0}, {0, 255, 0});
    group->GetRect().SetAnchoredPosition({0, 100});
    group->GetComponent<CanvasGroup>()->SetAlpha(0.5f);
    ExpectDrawn({0, 100}, {0, 128, 0});
    dot->GetRect().SetSize({100, 10});
    // At 40 from the middle only the new width of 100 reaches; the old one of 10 ended at 5.
    ExpectDrawn({40, 100}, {0, 128, 0});
    Destroy(dot);
    ExpectDrawn({0, 100}, Vec3(0));
}

TEST_F(CanvasTest, KeepsEffectsInOneDrawCallAndLeavesOutWhatIsMasked) {
    const Ref<SceneObject> screen = BuildScreen(R"(
        {"image": "gems/red", "effect": "Grey"}, {"image": "gems/blue", "flash": 0.5, "additive": true},
        {"mask": true, "box": 100, "children": [{"image": "gems/red", "at": [0, 200]}]}, {"image": "icons/home"})");
    const CanvasBatch& batch = screen->GetComponent<Canvas>()->GetBatch();
    // The ground, two gems and the icon. The third gem lies 200 above a mask that reaches only 50,
    // so it is left out.
    EXPECT_EQ(batch.GetQuadCount(), 4);
    EXPECT_EQ(batch.GetDrawCallCount(), 2) << "the big black ground has a call of its own";
}

TEST_F(CanvasTest, LeavesOutOnlyWhatABigOpaqueGraphicHides) {
    // The cover is 502 wide over a picture of 500, one unit more on each side. Moved by 2 it
    // leaves one unit free on the left, and a mask of that size cuts even a child of 900 to the
    // same edge. The slightest transparency also counts as not hiding, as what lies below still
    // shines through.
    const std::pair<const char*, bool> cases[] = {
        {R"("image": "", "color": "#fff")", true},
        {R"("image": "wall")", true},
        {R"("image": "curtain")", false},
        {R"("image": "", "color": ["ink", 0.99])", false},
        {R"("image": "", "color": "#fff", "groupAlpha": 0.99)", false},
        {R"("image": "", "color": "#fff", "additive": true)", false},
        {R"("image": "", "color": "#fff", "fillAmount": 0.5)", false},
        {R"("image": "", "color": "#fff", "turn": 45)", false},
        {R"("image": "", "color": "#fff", "at": [2, 0])", false},
        {R"("mask": true, "at": [2, 0], "children": [{"image": "", "color": "#fff", "box": 900}])", false},
    };
    const auto texture = std::make_shared<Texture>(MakeQuarters());
    for (const auto& [cover, hides] : cases) {
        const Ref<SceneObject> screen =
            BuildScreen(fmt::format(R"({{"class": "RawImage", "box": 500}}, {{"canvas": 1, "box": 502, {}}})", cover));
        screen->GetComponentInChildren<RawImage>()->SetTexture(texture);
        // Has to run before the question, as it works out which pictures are covered.
        Canvas::HideCoveredOverlays();
        EXPECT_EQ(Canvas::IsCovered(*texture), hides) << cover;
        // All cases share one texture, so an earlier screen that still showed it could confuse the
        // next answer.
        Destroy(screen);
    }
}

TEST_F(CanvasTest, WhatIsPartlyCoveredShowsOnAllSidesAndWholeOnceTheCoverIsGone) {
    const Ref<SceneObject> screen = BuildScreen(R"({"image": "", "color": ["#f00", 0.5], "box": 400},
        {"name": "cover", "canvas": 1, "image": "", "color": "#00f", "box": 300})");
    // The cover ends at 150, and a position names a pixel by its left and upper edge. The first
    // free pixel is therefore 150 on the right but -151 on the left, and 151 above but -150 below.
    for (const Vec2 beside : {Vec2(-151, 0), Vec2(150, 0), Vec2(0, 151), Vec2(0, -150), Vec2(150, 150)}) {
        // Half-transparent red also shows whether a place is painted twice: it would then be about
        // 191 instead of 128.
        ExpectDrawn(beside, {128, 0, 0});
    }
    ExpectDrawn({0, 0}, {0, 0, 255});
    Destroy(screen->FindByName("cover"));
    // The middle was hidden in the last picture and has to be drawn again once nothing covers it.
    ExpectDrawn({0, 0}, {128, 0, 0});
}

}  // namespace
