/*
 * Checks how pictures become canvas geometry and pixels. Shapes are meshed through a small helper
 * and then judged by covered area and bounds rather than by single vertices. Sprites are asked for
 * patches at various sizes, fed missing and damaged files, and have the layers of their drawing
 * chosen by state words. The atlas is filled directly with bitmaps until it needs a second page.
 */
#include "engine/canvas/Sprite.h"

#include <gmock/gmock.h>

#include "engine/canvas/ImageShape.h"
#include "engine/files/Assets.h"
#include "engine/graphics/Bitmap.h"
#include "engine/graphics/Display.h"
#include "engine/graphics/Texture.h"
#include "support/LogCapture.h"

namespace {

// The temporary sprite pointer lives until AddTo returns, so the raw pointer holds for the whole
// call. Find yields an empty pointer for an unknown name, so a mistyped name passes null on to the
// shape.
CanvasMesh BuildMesh(const ImageShape& shape, std::string_view sprite, const Rect& rect) {
    CanvasMesh mesh;
    shape.AddTo(mesh, Sprite::Find(sprite).get(), rect, Color::White());
    return mesh;
}

float GetArea(const CanvasMesh& mesh) {
    float area = 0;
    for (const CanvasQuad& quad : mesh.GetQuads()) {
        // Half the cross product of the diagonals is the area of a convex quad, and it still holds
        // when two corners coincide and leave a triangle. The absolute value ignores winding, and
        // overlapping quads would count twice.
        const Vec2 rising = quad.corners[2].position - quad.corners[0].position;
        const Vec2 falling = quad.corners[3].position - quad.corners[1].position;
        area += std::abs(rising.x * falling.y - rising.y * falling.x) / 2;
    }
    return area;
}

TEST(ImageShapeTest, FillsAndFits) {
    using enum FillMethod;
    // The rect is 200 by 100 with y upwards. Radial fills start at the top and measure angles in
    // the stretched rect: an eighth ends in the corner, a triangle of 100 * 50 / 2 = 2500, so five
    // eighths give 12500. The plate and the strap reach 6 units beyond each side, hence 212 by
    // 112.
    const struct {
        ImageShape shape;
        const char* sprite;
        Rect bounds;
        float area;
    } cases[] = {
        {{.fillMethod = Left, .fillAmount = 0.25f}, "gems/red", {{0, 0}, {50, 100}}, 5000},
        {{.fillMethod = Top, .fillAmount = 0.25f}, "gems/red", {{0, 75}, {200, 25}}, 5000},
        {{.fillMethod = Clockwise, .fillAmount = 0.125f}, "gems/red", {{100, 50}, {100, 50}}, 2500},
        {{.fillMethod = Clockwise, .fillAmount = 0.625f}, "gems/red", {{0, 0}, {200, 100}}, 12500},
        {{.fillMethod = CounterClockwise, .fillAmount = 0.375f}, "gems/red", {{0, 0}, {100, 100}}, 7500},
        {{.fillMethod = BarFromRight, .fillAmount = 0.05f}, "shapes/bar-red", {{190, 0}, {10, 100}}, 1000},
        {{.fillAmount = 0}, "gems/red", {}, 0},
        {{.fit = ImageFit::KeepAspect}, "gems/red", {{50, 0}, {100, 100}}, 10000},
        {{.fit = ImageFit::Cover}, "gems/red", {{0, 0}, {200, 100}}, 20000},
        {{}, "shapes/plate-gold", {{-6, -6}, {212, 112}}, 212 * 112},
        {{}, "shapes/strap", {{-6, -6}, {212, 112}}, 212 * 112},
    };
    for (const auto& [shape, sprite, bounds, area] : cases) {
        SCOPED_TRACE(fmt::format("{}, {} {}", sprite, GetEnumName(shape.fillMethod), shape.fillAmount));
        const CanvasMesh mesh = BuildMesh(shape, sprite, {{0, 0}, {200, 100}});
        EXPECT_NEAR(GetArea(mesh), area, 1);
        EXPECT_LT(glm::distance(mesh.GetBounds().min, bounds.min), 0.01f);
        EXPECT_LT(glm::distance(mesh.GetBounds().size, bounds.size), 0.01f);
    }
}

TEST(ImageShapeTest, CornersKeepTheirSizeAndStitchesRepeat) {
    const CanvasMesh plate = BuildMesh({}, "shapes/plate-gold", {{0, 0}, {500, 80}});
    // The first quad starts at (-6, -6) because of the overhang, so a corner of 26 by 29 ends at
    // (20, 23) however wide the plate is.
    EXPECT_EQ(plate.GetQuads().front().corners[2].position, Vec2(26 - 6, 29 - 6));

    const auto countQuads = [](float width) {
        return BuildMesh({}, "shapes/strap", {{0, 0}, {width, 64}}).GetQuads().size();
    };
    EXPECT_GT(countQuads(400), countQuads(200));
}

TEST(SpriteTest, HasEnoughPixelsForTheSizeThatItIsShownAt) {
    const SpritePtr gem = Sprite::Load("gems/red");
    EXPECT_EQ(gem->GetSize(), Vec2(64));
    for (const float shown : {20.0f, 64.0f, 75.0f, 600.0f}) {
        const TexturePatch patch = gem->GetPatch(Vec2(shown));
        // The patch may be a part of a larger texture, so its share of the width has to be turned
        // into pixels. Shown at 20 units it must have 20 to 30 of them.
        const float pixels = patch.uv.size.x * patch.texture->GetSize().x;
        EXPECT_GE(pixels, shown);
        EXPECT_LE(pixels, shown * 1.5f);
    }
}

TEST(SpriteTest, KeepsOnePictureForAllSizesFarBeyondTheWindow) {
    const SpritePtr rays = Sprite::Load("shapes/sunburst");
    const Texture* texture = rays->GetPatch(Vec2(1600)).texture;
    EXPECT_EQ(rays->GetPatch(Vec2(2200)).texture, texture);
    EXPECT_GT(texture->GetSize().x, Display::GetUnitSize().y);
}

TEST(SpriteTest, IsEmptyForWhatIsNoPicture) {
    EXPECT_FALSE(Sprite::Find("gems/no-such-gem"));
    EXPECT_FALSE(Sprite::FromFile(*Assets::Find("theme/colors.json")));
    EXPECT_TRUE(Sprite::FromFile(*Assets::Find("art/gems/red.svg")));
}

TEST(SpriteTest, OneThatIsMissingOrBrokenShowsNothingAndIsNamedOnce) {
    const std::string whole = Assets::ReadText("art/gems/red.svg");
    const std::pair<std::string, std::optional<std::string>> cases[] = {
        {"faulty/missing", std::nullopt},
        {"faulty/empty", ""},
        {"faulty/half", whole.substr(0, whole.size() / 2)},
        {"faulty/noise", "\x89PNG\x07"},
    };
    for (const auto& [name, bytes] : cases) {
        // The damage lasts for one round of the loop. The second Load must still return a drawable
        // sprite but add no warning, as ElementsAre accepts exactly one.
        const Hold damage = Assets::Damage("art/" + name + ".svg", bytes);
        const LogCapture log;
        for (int i = 0; i < 2; ++i) EXPECT_TRUE(Sprite::Load(name)->GetPatch(Vec2(64)).texture);
        EXPECT_THAT(log.warnings, testing::ElementsAre(testing::HasSubstr(name)));
    }
}

TEST(SpriteAtlasTest, PicturesNeverOverlapAndAFullPageIsFollowedByAnother) {
    SpriteAtlas atlas;
    std::vector<StoredPicture> stored;
    // Widths shrink from 390 to 351 while heights cycle through 390, 370 and 350, so neighbours in
    // a row rarely match.
    for (int i = 0; i < 40; ++i) stored.push_back(atlas.Add(Bitmap({390 - i, 390 - i % 3 * 20})));

    EXPECT_EQ(stored[0].texture, stored[1].texture);
    EXPECT_NE(stored.front().texture, stored.back().texture);
    for (const StoredPicture& a : stored) {
        EXPECT_LT(std::max(a.patch.uv.GetMax().x, a.patch.uv.GetMax().y), 1);
        for (const StoredPicture& b : stored) {
            EXPECT_TRUE(&a == &b || a.texture != b.texture || a.patch.uv.Intersect(b.patch.uv).IsEmpty());
        }
    }
}

}  // namespace

TEST(SpriteTest, ShowsOnlyTheLayersOfItsStates) {
    // With "hits2  open", one matching word is enough to keep a, which also loses its
    // display="none". Its child b goes because of "open", c lacks hits3, and d stays since hits2
    // is not hits12. The doubled space must do no harm.
    const std::string drawing = R"(<svg><a data-when="hits1 hits2" display="none"><b data-unless="open"/></a>)"
                                R"(<c data-when="hits3"/><d data-unless="hits12"/></svg>)";
    EXPECT_EQ(Sprite::ChooseStates(drawing, "hits2  open"),
              R"(<svg><a data-when="hits1 hits2"/><d data-unless="hits12"/></svg>)");
    // Words match as a whole: hits12 contains hits1 but does not show a.
    EXPECT_EQ(Sprite::ChooseStates(drawing, "hits12"), "<svg/>");
    EXPECT_NE(Sprite::Load("obstacles/crate#hits1"), Sprite::Load("obstacles/crate#hits2"));
}
