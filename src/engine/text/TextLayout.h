#pragma once

#include <vector>

#include "engine/base/Math.h"

struct ShapedText;

enum class TextAlignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

/// What becomes of text that has no room even at its smallest size.
enum class TextOverflow { Spill, Ellipsis };

struct TextLayoutOptions {
    Rect box;  ///< a side without length sets no limit
    TextAlignment alignment = TextAlignment::Center;
    bool wrap = false;
    float smallestScale = 1;  ///< below 1, the text shrinks to fit its box
    float lineSpacing = 1.2f;
    /// Stands for what has no room; without it, the text spills out of its box.
    const ShapedText* ellipsis = nullptr;
};

/// A shaped text broken into lines, fitted and aligned in a box. Wrapping text shrinks until it fits with whole
/// words. Other text first shrinks to 75 %, and only then takes further lines. The layout points into the shaped
/// text, which must outlive it.
class TextLayout {
public:
    struct PlacedCluster {
        const ShapedText* text;
        size_t index;
        Vec2 pen;  ///< its left end on the baseline
    };

    struct Line {
        size_t begin = 0;  ///< clusters of the shaped text
        size_t end = 0;
        float width = 0;  ///< at full size, without the spaces at its end
        float size = 0;   ///< of its largest character
        bool endsInsideWord = false;
        bool endsInEllipsis = false;
        Vec2 start{0};  ///< its left end, at half its height
    };

    /// How high capitals reach. Lines centre on them whatever the font, so all scripts share one baseline.
    static constexpr float capitalHeight = 0.727f;

    TextLayout(const ShapedText& text, const TextLayoutOptions& options);

    /// The room that `text` takes at full size, with no line broken for lack of room.
    static Vec2 Measure(const ShapedText& text, float lineSpacing);

    Vec2 GetSize() const;
    float GetScale() const { return scale; }
    bool IsOverflowing() const { return isOverflowing; }
    const std::vector<Line>& GetLines() const { return lines; }
    /// Line by line, from left to right.
    const std::vector<PlacedCluster>& GetClusters() const { return placed; }

    /// The caret before the character at a byte offset of the source: no width, as high as its line.
    Rect GetCaret(size_t offset) const;
    /// The byte offset whose caret is nearest to a point.
    size_t FindCaret(Vec2 point) const;

private:
    void Fit();
    bool TryScale(float share, bool wrap);
    void Shorten();
    void Place();
    void PlaceLine(const Line& line);
    Rect GetCaretIn(const Line& line, size_t offset) const;
    size_t GetOffsetOf(size_t cluster) const;

    const ShapedText& text;
    TextLayoutOptions options;
    float scale = 1;
    bool isOverflowing = false;
    std::vector<Line> lines;
    std::vector<PlacedCluster> placed;
};
