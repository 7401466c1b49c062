/*
 * Draws glyphs into shared texture pages on demand. Get looks a glyph up and calls Make for a new
 * one, which turns its outline into a distance field, lets Reserve find a place and writes it
 * there. Pages are filled in rows called shelves; only the last page takes new glyphs, and nothing
 * is removed.
 */
#include "engine/text/GlyphAtlas.h"

#include <utility>

#include "engine/graphics/Texture.h"
#include "engine/text/DistanceField.h"

namespace {

// The canvas shader knows how much a field changes across a page: pageSize / (2 * spread).
constexpr int pageSize = 2048;
constexpr int spread = 12;
constexpr int pixelsPerEm = 64;
/// Leaves room for the soft rim of the thickest shape.
constexpr float lowestThreshold = 0.1f;

}  // namespace

float GlyphAtlas::GetThreshold(float thickening) {
    // At 0.5 the outline is unchanged. A thickening of 0.0125 is 0.8 pixels at 64 per em, and 0.8
    // / 24 lowers the threshold to about 0.467. From 0.15 on, the lower limit holds.
    return std::max(lowestThreshold, 0.5f - thickening * pixelsPerEm / (2 * spread));
}

GlyphAtlas& GlyphAtlas::Instance() {
    static GlyphAtlas atlas;
    return atlas;
}

const GlyphAtlas::Glyph& GlyphAtlas::Get(const FontFace& face, uint32_t id) {
    const auto [entry, isNew] = glyphs.try_emplace({&face, id});
    // Blank glyphs are stored too, so they are not loaded again.
    if (isNew) entry->second = Make(face, id);
    return entry->second;
}

GlyphAtlas::Glyph GlyphAtlas::Make(const FontFace& face, uint32_t id) {
    const GlyphOutline outline = face.GetOutline(id, pixelsPerEm);
    if (outline.segments.empty()) return {};
    const DistanceField field(outline, spread);
    const Int2 place = Reserve(field.size);
    pages.back()->Write(field.pixels, place, field.size);

    const Vec2 size = field.size;
    // `corner` has y up, so the lower edge lies the box's height and one margin below it.
    const Vec2 lowerLeft = outline.corner - Int2(spread, spread + outline.size.y);
    return {.patch = {pages.back().get(), {Vec2(place) / float(pageSize), size / float(pageSize)}},
            .bounds = {lowerLeft / float(pixelsPerEm), size / float(pixelsPerEm)}};
}

Int2 GlyphAtlas::Reserve(Int2 size) {
    // A field too wide for the rest of the row starts a new one, below the tallest field of the
    // old.
    if (shelfEnd.x + size.x > pageSize) shelfEnd = {0, shelfEnd.y + std::exchange(shelfHeight, 0)};
    if (pages.empty() || shelfEnd.y + size.y > pageSize) {
        const Texture::Settings settings{.format = Texture::Format::OneChannel};
        pages.push_back(std::make_shared<Texture>(Int2(pageSize), settings));
        shelfEnd = Int2(0);
        shelfHeight = 0;
    }
    shelfHeight = std::max(shelfHeight, size.y);
    return std::exchange(shelfEnd, shelfEnd + Int2(size.x, 0));
}
