#pragma once

#include <map>
#include <memory>

#include "engine/canvas/CanvasMesh.h"

class FontFace;

/// The distance fields of all glyphs that were ever shown, packed into a few textures. A glyph is made once, when it
/// is first drawn, and then serves every size, weight and ink edge.
class GlyphAtlas {
public:
    struct Glyph {
        TexturePatch patch;  ///< without a texture if the glyph is blank
        Rect bounds;         ///< of the patch, from the pen, as shares of the size
    };

    /// The `threshold` of a canvas quad that draws a glyph thicker all round by a share of its size.
    static float GetThreshold(float thickening);

    static GlyphAtlas& Instance();
    const Glyph& Get(const FontFace& face, uint32_t id);

private:
    Glyph Make(const FontFace& face, uint32_t id);
    Int2 Reserve(Int2 size);

    std::map<std::pair<const FontFace*, uint32_t>, Glyph> glyphs;
    std::vector<std::shared_ptr<Texture>> pages;
    Int2 shelfEnd{0};
    int shelfHeight = 0;
};
