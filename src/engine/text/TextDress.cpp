/*
 * Paints a laid-out text into a mesh as up to three coats, from back to front: a dropped block, an
 * ink edge and the face. Each coat goes over the whole text before the next begins, so the edge of
 * one letter does not cover the face of its neighbour.
 */
#include "engine/text/TextDress.h"

#include "engine/canvas/Sprite.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/ShapedText.h"
#include "engine/text/TextLayout.h"

namespace {

constexpr float italicSlant = 10;

/// One of the layers in which every glyph is painted.
struct Coat {
    bool isInk = false;
    float thickening = 0;
    float drop = 0;
};

void AddPicture(const Sprite& sprite, float alpha, Vec2 pen, float size, CanvasMesh& mesh) {
    const float side = size * ShapedText::pictureSize;
    // The longer side fills the square: at size 20 a sprite of 64 by 32 is shown as 25 by 12.5.
    const Vec2 shown = sprite.GetSize() * side / std::max(sprite.GetSize().x, sprite.GetSize().y);
    const Vec2 centre = pen + Vec2(side, size * TextLayout::capitalHeight) / 2.f;
    mesh.Add(Rect{centre - shown / 2.f, shown}, sprite.GetPatch(shown), Color::White().WithAlpha(alpha));
}

void AddCluster(const TextDress& dress, const Coat& coat, const TextLayout::PlacedCluster& placed, float scale,
                CanvasMesh& mesh) {
    const ShapedText::Cluster& cluster = placed.text->clusters[placed.index];
    const CharacterStyle& style = placed.text->styles[cluster.style];
    const float size = style.size * scale;
    const Color faceColor = style.color.value_or(dress.face);
    // Ink fades along with the face colour, and the tag's alpha then applies to both.
    Color color = coat.isInk ? dress.ink.WithAlpha(dress.ink.a * faceColor.a) : faceColor;
    color.a *= style.alpha;
    if (color.a == 0) return;
    // Pictures belong to the face coat alone and have no edge or block.
    if (cluster.picture && !coat.isInk) AddPicture(*cluster.picture, style.alpha, placed.pen, size, mesh);

    // Right-to-left text stays upright. Otherwise the greater slant wins; the two are not added.
    const float slant = cluster.IsRightToLeft() ? 0 : std::max(dress.slant, style.italic ? italicSlant : 0);
    const float shear = std::tan(glm::radians(slant));
    const float threshold = GlyphAtlas::GetThreshold(cluster.thickening + coat.thickening);
    for (const ShapedText::Glyph& glyph :
         std::span(placed.text->glyphs).subspan(cluster.firstGlyph, cluster.glyphCount)) {
        const GlyphAtlas::Glyph& picture = GlyphAtlas::Instance().Get(*cluster.face, glyph.id);
        // Glyphs without an image, such as spaces, add nothing.
        if (!picture.patch.texture) continue;
        // Glyph offsets are in units of the full size and need only the scale, whereas the bounds
        // and the drop are shares of the size.
        const Vec2 low = glyph.offset * scale + (picture.bounds.min - Vec2(0, coat.drop)) * size;
        const Vec2 high = low + picture.bounds.size * size;
        CanvasMesh::Corners corners{low, Vec2(low.x, high.y), high, Vec2(high.x, low.y)};
        // Letters lean around the middle of a capital, so a slanted line stays centred.
        for (Vec2& corner : corners) {
            // The drop is already part of the corner's height, so the block of a slanted text
            // moves along the slant, not straight down.
            corner += placed.pen + Vec2(shear * (corner.y - size * TextLayout::capitalHeight / 2), 0);
        }
        mesh.Add(corners, picture.patch, color, threshold);
    }
}

}  // namespace

void TextDress::Paint(const TextLayout& layout, CanvasMesh& mesh) const {
    const auto add = [&](const Coat& coat) {
        for (const TextLayout::PlacedCluster& cluster : layout.GetClusters()) {
            AddCluster(*this, coat, cluster, layout.GetScale(), mesh);
        }
    };
    if (block > 0) add({.isInk = true, .thickening = edge / 2, .drop = block});
    if (edge > 0) add({.isInk = true, .thickening = edge / 2});
    add({});
}
