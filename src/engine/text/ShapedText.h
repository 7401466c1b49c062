#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/text/RichText.h"

class FontFace;
class Sprite;

struct ShapingOptions {
    std::string font;      ///< a name in the font list
    std::string language;  ///< such as "ja" or "zh-TW"; chooses regional letter forms
    bool fixedDigits = false;
};

/// A text turned into glyphs, not yet broken into lines. It depends on no rectangle, so a label keeps it until its
/// text changes. Measures are in canvas units at the text's full size.
struct ShapedText {
    struct Glyph {
        uint32_t id;
        Vec2 offset;  ///< from the left end of its cluster on the baseline
    };

    /// Japanese breaks between phrases. Within one it may break only where the whole phrase has no room.
    enum class Break { Never, InPhrase, Allowed, Forced };

    /// Characters that are drawn and broken as one: a letter with its marks, a ligature, an inline picture.
    struct Cluster {
        size_t sourceBegin = 0;  ///< in bytes
        size_t sourceEnd = 0;
        size_t firstGlyph = 0;
        size_t glyphCount = 0;
        size_t style = 0;
        const FontFace* face = nullptr;
        std::shared_ptr<const Sprite> picture = {};
        float thickening = 0;  ///< outward, as a share of the size
        float advance = 0;
        uint8_t level = 0;  ///< of writing direction; odd is right to left
        bool inRightToLeftParagraph = false;
        bool isSpace = false;
        bool isFullStop = false;
        Break breakAfter = Break::Never;

        bool IsRightToLeft() const { return level % 2 == 1; }
    };

    /// The side of an inline picture's square, as a share of the size.
    static constexpr float pictureSize = 1.25f;

    ShapedText(RichText text, const ShapingOptions& options);

    std::vector<Cluster> clusters;  ///< in reading order
    std::vector<Glyph> glyphs;
    std::vector<CharacterStyle> styles;  ///< the first is the one without tags
};
