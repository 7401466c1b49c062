#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Math.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_font_t;

/// A glyph's shape in pixels, y down from the upper left corner of its box.
struct GlyphOutline {
    struct Segment {
        Vec2 from;
        Vec2 to;
    };

    Int2 corner{0};  ///< the box's upper left corner from the pen, y up
    Int2 size{0};
    std::vector<Segment> segments;  ///< each a few pixels long at most
    std::vector<uint8_t> coverage;  ///< row by row; 255 is inside
};

/// One face of a font file, as the shaper and the glyph atlas need it. `FontLibrary` owns them all.
class FontFace {
public:
    FontFace(FT_LibraryRec_* library, const std::string& file, int index);
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;
    ~FontFace();

    std::string GetFamily() const;
    bool HasGlyph(char32_t character) const;
    hb_font_t* GetShaper() const { return shaper; }
    /// The shaper's units in the font's size.
    float GetUnitsPerEm() const;
    GlyphOutline GetOutline(uint32_t glyph, int pixelsPerEm) const;

private:
    FT_FaceRec_* face = nullptr;
    hb_font_t* shaper = nullptr;
};
