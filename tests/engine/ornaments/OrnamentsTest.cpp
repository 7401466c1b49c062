/*
 * Builds ornaments from JSON and judges them by the mesh they make, without painting anything.
 * CountQuadsOf ties a quad to a sprite by its texture and its place in it, so the tests can count
 * which pictures are in use after a value or the time has changed.
 */
#include "engine/ornaments/Bar.h"
#include "engine/ornaments/Bulbs.h"
#include "engine/ornaments/Stars.h"
#include "support/SceneTest.h"

namespace {

/// How many of the graphic's quads show a part of this sprite.
long CountQuadsOf(Graphic& graphic, std::string_view sprite) {
    const SpritePtr picture = Sprite::Load(sprite);
    const TexturePatch patch = picture->GetPatch(picture->GetSize());
    // Corners 0 and 2 lie opposite each other, so half their sum is the middle of the quad's piece
    // of texture. Unlike a corner, the middle does not lie on an edge that a neighbouring picture
    // may share.
    return std::ranges::count_if(graphic.GetMesh().GetQuads(), [&](const CanvasQuad& quad) {
        return quad.texture == patch.texture && patch.uv.Contains((quad.corners[0].uv + quad.corners[2].uv) / 2.0f);
    });
}

using OrnamentsTest = SceneTest;

TEST_F(OrnamentsTest, AHealthBarChangesColourAsItRunsLow) {
    const Ref<Bar> bar = Build(R"({"style": "healthBar", "box": [200, 26]})")->GetComponent<Bar>();
    // The cases sit on the borders: 0.5 still counts as green and 0.49 is already gold.
    const std::pair<float, std::string_view> cases[] = {
        {1, "shapes/bar-green"}, {0.5f, "shapes/bar-green"}, {0.49f, "shapes/bar-gold"}, {0.19f, "shapes/bar-red"}};
    for (const auto& [health, sprite] : cases) {
        bar->SetFillAmount(health);
        EXPECT_GT(CountQuadsOf(*bar, sprite), 0) << health;
    }
    // Not a number must count as empty: every quad left belongs to the trough.
    bar->SetFillAmount(std::nanf(""));
    EXPECT_EQ(CountQuadsOf(*bar, "shapes/bar-trough"), std::ssize(bar->GetMesh().GetQuads()));
}

TEST_F(OrnamentsTest, HalfOfTheBulbsAreLitAndTheySwapAlsoWhileTheGameIsPaused) {
    const Ref<Bulbs> bulbs = Build(R"({"style": "showFrame", "box": [300, 200]})")->GetComponent<Bulbs>();
    // Game time stands still until the end of the test, so the swap after 30 frames must come from
    // real time.
    const Hold pause = World::GetClock().HoldTimeScale(0);
    EXPECT_EQ(CountQuadsOf(*bulbs, "shapes/bulb") * 2, std::ssize(bulbs->GetMesh().GetQuads()));
    const Vec2 firstUv = bulbs->GetMesh().GetQuads()[0].corners[0].uv;
    RunFrames(30);
    EXPECT_NE(bulbs->GetMesh().GetQuads()[0].corners[0].uv, firstUv);
}

TEST_F(OrnamentsTest, ManyStarsStayInsideTheirRectangle) {
    const Ref<Stars> stars = Build(R"({"stars": 2, "box": [100, 32]})")->GetComponent<Stars>();
    // Six stars must share the width of 100 that was built for two.
    stars->SetStars(4, 6);
    EXPECT_EQ(CountQuadsOf(*stars, "shapes/star"), 4);
    EXPECT_EQ(CountQuadsOf(*stars, "shapes/star-empty"), 2);
    EXPECT_NEAR(stars->GetMesh().GetBounds().size.x, 100, 0.01);
}

}  // namespace
