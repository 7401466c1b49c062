/*
 * Builds a distance field from a square crossed by an inner seam and reads single pixels back, to
 * show that the seam leaves no trace in the distances.
 */
#include "engine/text/DistanceField.h"

namespace {

constexpr int spread = 8;

/// A filled square of 20 pixels whose outline also runs down its middle, as where two strokes overlap.
GlyphOutline MakeSquareWithSeam() {
    GlyphOutline outline{.size = {20, 20}, .coverage = std::vector<uint8_t>(400, 255)};
    outline.segments = {{{0, 0}, {20, 0}}, {{20, 0}, {20, 20}}, {{20, 20}, {0, 20}}, {{0, 20}, {0, 0}}};
    outline.segments.push_back({{10, 2}, {10, 18}});
    return outline;
}

}  // namespace

TEST(DistanceField, MeasuresFromTheVisibleOutlineOnly) {
    const DistanceField field(MakeSquareWithSeam(), spread);
    const std::pair<Int2, float> cases[] = {
        {{0, 10}, 0.5f}, {{-1, 10}, -0.5f}, {{23, 10}, -3.5f}, {{-3, -3}, -std::hypot(2.5f, 2.5f)}, {{10, 10}, spread}};
    for (const auto& [pixel, distance] : cases) {
        // Coordinates count from the square's corner, so the margin of spread is added. Pixel {10,
        // 10} is half a pixel from the seam but 9.5 from the edge, which the byte caps at 8.
        const int value = field.pixels.at((pixel.y + spread) * field.size.x + pixel.x + spread);
        EXPECT_NEAR((value / 255.f - 0.5f) * 2 * spread, distance, 0.05f) << pixel.x << "," << pixel.y;
    }
}
