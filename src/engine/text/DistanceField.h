#pragma once

#include "engine/text/FontFace.h"

/// For each pixel in and around a glyph, how far it lies from the outline: 128 on it, 255 at `spread` pixels
/// inside, 0 at `spread` pixels outside. One such picture draws the glyph sharply at any size and any thickness.
struct DistanceField {
    /// The field is larger than the outline's box by `spread` on each side.
    DistanceField(const GlyphOutline& outline, int spread);

    Int2 size;
    std::vector<uint8_t> pixels;  ///< row by row from the top
};
