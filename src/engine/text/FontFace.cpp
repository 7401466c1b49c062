/*
 * Opens one font face twice, with FreeType for the shapes of glyphs and with HarfBuzz for shaping
 * and for asking which characters it has. GetOutline loads a glyph, has Flattener cut its curves
 * into segments, renders its coverage and brings both into the same coordinates. The FreeType face
 * holds one current size and one glyph slot, so GetOutline changes it although the method is
 * const, and copies its results out.
 */
#include "engine/text/FontFace.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb.h>

#include <algorithm>

#include "engine/base/Log.h"

namespace {

/// Cuts the lines and curves of an outline into short straight segments.
class Flattener {
public:
    static std::vector<GlyphOutline::Segment> Flatten(FT_Outline& outline) {
        static constexpr FT_Outline_Funcs steps{.move_to = Move, .line_to = Line, .conic_to = Conic, .cubic_to = Cubic};
        Flattener flattener;
        FT_Outline_Decompose(&outline, &steps, &flattener);
        return std::move(flattener.segments);
    }

private:
    static constexpr float segmentLength = 2.5f;

    // FreeType gives these coordinates in 64ths of a pixel: 160 is 2.5.
    static Vec2 ToPixels(const FT_Vector* point) { return Vec2(point->x, point->y) / 64.f; }

    static int Move(const FT_Vector* to, void* self) {
        static_cast<Flattener*>(self)->pen = ToPixels(to);
        return 0;
    }

    static int Line(const FT_Vector* to, void* self) {
        const Vec2 pen = static_cast<Flattener*>(self)->pen;
        const Vec2 end = ToPixels(to);
        // A straight line is a cubic curve with its control points at one and two thirds, so
        // AddCurve serves lines too.
        static_cast<Flattener*>(self)->AddCurve(glm::mix(pen, end, 1 / 3.f), glm::mix(pen, end, 2 / 3.f), end);
        return 0;
    }

    static int Conic(const FT_Vector* control, const FT_Vector* to, void* self) {
        const Vec2 pen = static_cast<Flattener*>(self)->pen;
        const Vec2 middle = ToPixels(control);
        const Vec2 end = ToPixels(to);
        // A quadratic curve equals a cubic one whose control points lie two thirds of the way from
        // each end to the middle point.
        static_cast<Flattener*>(self)->AddCurve(glm::mix(pen, middle, 2 / 3.f), glm::mix(end, middle, 2 / 3.f), end);
        return 0;
    }

    static int Cubic(const FT_Vector* first, const FT_Vector* second, const FT_Vector* to, void* self) {
        static_cast<Flattener*>(self)->AddCurve(ToPixels(first), ToPixels(second), ToPixels(to));
        return 0;
    }

    void AddCurve(Vec2 first, Vec2 second, Vec2 end) {
        const Vec2 start = pen;
        const float length = glm::distance(start, first) + glm::distance(first, second) + glm::distance(second, end);
        // The way along the control points is at least as long as the curve. A length of 10 gives
        // 4 pieces, a length of 0 none.
        const int count = int(std::ceil(length / segmentLength));
        for (int step = 1; step <= count; ++step) {
            const float t = float(step) / count;
            const float s = 1 - t;
            const Vec2 point = s * s * s * start + 3 * s * t * (s * first + t * second) + t * t * t * end;
            segments.push_back({pen, point});
            pen = point;
        }
    }

    Vec2 pen{0};
    std::vector<GlyphOutline::Segment> segments;
};

}  // namespace

FontFace::FontFace(FT_Library library, const std::string& file, int index) {
    if (FT_New_Face(library, file.c_str(), index, &face)) Throw("The font {} cannot be read", file);
    hb_blob_t* bytes = hb_blob_create_from_file(file.c_str());
    hb_face_t* tables = hb_face_create(bytes, index);
    shaper = hb_font_create(tables);
    // The font holds its own reference to the face, and the face one to the blob, so both can be
    // released here.
    hb_face_destroy(tables);
    hb_blob_destroy(bytes);
}

FontFace::~FontFace() {
    hb_font_destroy(shaper);
    FT_Done_Face(face);
}

std::string FontFace::GetFamily() const {
    return face->family_name ? face->family_name : "";
}

bool FontFace::HasGlyph(char32_t character) const {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(shaper, character, &glyph);
}

float FontFace::GetUnitsPerEm() const {
    return face->units_per_EM;
}

GlyphOutline FontFace::GetOutline(uint32_t glyph, int pixelsPerEm) const {
    if (face->size->metrics.y_ppem != pixelsPerEm) FT_Set_Pixel_Sizes(face, 0, pixelsPerEm);
    if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return {};
    FT_GlyphSlot slot = face->glyph;
    // Read before rendering, which turns the slot into a bitmap.
    GlyphOutline outline{.segments = Flattener::Flatten(slot->outline)};
    if (outline.segments.empty() || FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL)) return {};

    outline.corner = {slot->bitmap_left, slot->bitmap_top};
    outline.size = {slot->bitmap.width, slot->bitmap.rows};
    for (int y = 0; y < outline.size.y; ++y) {
        // Rows may be padded, so they start `pitch` bytes apart, while only `size.x` bytes of each
        // are copied.
        const uint8_t* row = slot->bitmap.buffer + y * slot->bitmap.pitch;
        outline.coverage.insert(outline.coverage.end(), row, row + outline.size.x);
    }
    // Flips y as well: with the corner at (2, 10), the point (5, 7) becomes (3, 3).
    const auto toBox = [&](Vec2 point) { return Vec2(point.x - outline.corner.x, outline.corner.y - point.y); };
    for (GlyphOutline::Segment& segment : outline.segments) segment = {toBox(segment.from), toBox(segment.to)};
    return outline;
}
