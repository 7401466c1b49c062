#pragma once

#include "engine/base/Color.h"

class CanvasMesh;
class TextLayout;

/// How the letters of a label are painted. Measures are shares of the text's size.
struct TextDress {
    Color face;
    Color ink;
    float edge = 0;   ///< an ink stroke along the outline, of which the outer half shows
    float block = 0;  ///< how far a copy in ink lies below
    float slant = 0;  ///< in degrees; scripts that read from the right stay upright

    /// Adds all blocks, then all edges, then all faces, so that no letter's ink covers its neighbour.
    void Paint(const TextLayout& layout, CanvasMesh& mesh) const;
};
