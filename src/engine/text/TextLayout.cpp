/*
 * Breaks shaped clusters into lines, finds a scale at which they fit the box and gives each
 * cluster a pen position. The constructor's order matters: fitting settles `scale` and `lines`,
 * shortening cuts those lines if they overflow and an ellipsis is given, and placing turns the
 * result into `placed`. Line widths and sizes stay at full size; `scale` enters when room is
 * computed and when lines are placed. The caret methods then map between byte offsets and points.
 */
#include "engine/text/TextLayout.h"

#include <unicode/ubidi.h>

#include "engine/text/ShapedText.h"

namespace {

using Line = TextLayout::Line;
using Break = ShapedText::Break;

constexpr float unlimited = std::numeric_limits<float>::infinity();
constexpr float smallestOneLineScale = 0.75f;
constexpr int fittingSteps = 7;
/// A box made from the text's own measure must hold it despite rounding.
constexpr float tolerance = 0.05f;

float ToLimit(float length) {
    return length > 0 ? length + tolerance : unlimited;
}

// `width` stops at the last cluster that is no space, while `size` counts spaces too. An empty
// line takes the first style's size to have a height, so `styles` must not be empty.
Line MakeLine(const ShapedText& text, size_t begin, size_t end) {
    Line line{.begin = begin, .end = end, .size = begin == end ? text.styles.front().size : 0};
    float pen = 0;
    for (size_t i = begin; i < end; ++i) {
        const ShapedText::Cluster& cluster = text.clusters[i];
        pen += cluster.advance;
        if (!cluster.isSpace) line.width = pen;
        line.size = std::max(line.size, text.styles[cluster.style].size);
    }
    return line;
}

// At the first cluster beyond `width` it goes back to the last allowed break, else to one inside a
// phrase, else cuts the word if it may. With width 10 and clusters of 2, "aaa bbb" crosses at the
// second b (12), so the line ends after the space and is 6 wide.
Line BreakLine(const ShapedText& text, size_t begin, float width, bool mayBreakWords) {
    size_t lastBreak = begin;
    size_t lastBreakInPhrase = begin;
    float pen = 0;
    for (size_t i = begin; i < text.clusters.size(); ++i) {
        const ShapedText::Cluster& cluster = text.clusters[i];
        pen += cluster.advance;
        // `i > begin` keeps at least one cluster on each line; without it, a box narrower than a
        // letter would make `BreakLines` loop for ever.
        const bool isBeyond = pen > width && !cluster.isSpace && i > begin;
        if (isBeyond && lastBreak > begin) return MakeLine(text, begin, lastBreak);
        if (isBeyond && lastBreakInPhrase > begin) return MakeLine(text, begin, lastBreakInPhrase);
        if (isBeyond && mayBreakWords) {
            Line line = MakeLine(text, begin, i);
            line.endsInsideWord = true;
            return line;
        }
        if (cluster.breakAfter == Break::Forced) return MakeLine(text, begin, i + 1);
        if (cluster.breakAfter == Break::Allowed) lastBreak = i + 1;
        if (cluster.breakAfter == Break::InPhrase) lastBreakInPhrase = i + 1;
    }
    return MakeLine(text, begin, text.clusters.size());
}

std::vector<Line> BreakLines(const ShapedText& text, float width, bool mayBreakWords) {
    const size_t count = text.clusters.size();
    std::vector<Line> lines;
    for (size_t begin = 0; begin < count; begin = lines.back().end) {
        lines.push_back(BreakLine(text, begin, width, mayBreakWords));
    }
    // Empty text, or text ending in a forced break, gets an empty last line. So `lines` is never
    // empty, which `front()` and `back()` rely on.
    if (count == 0 || text.clusters.back().breakAfter == Break::Forced) lines.push_back(MakeLine(text, count, count));
    return lines;
}

Vec2 GetExtent(std::span<const Line> lines, float lineSpacing) {
    Vec2 extent(0);
    for (const Line& line : lines) extent = {std::max(extent.x, line.width), extent.y + line.size * lineSpacing};
    return extent;
}

/// The air above the first line and below the last may stick out of the box.
float GetTightHeight(std::span<const Line> lines, float lineSpacing) {
    // One line of size 20 at spacing 1.2 takes 24; half of the extra 4 comes off at each end,
    // which leaves 20.
    return GetExtent(lines, lineSpacing).y - (lineSpacing - 1) * (lines.front().size + lines.back().size) / 2;
}

/// The first line always counts.
size_t CountFittingLines(std::span<const Line> lines, float lineSpacing, float height) {
    const auto fits = [&](const Line& last) {
        return GetTightHeight({lines.data(), &last + 1}, lineSpacing) <= height;
    };
    return std::ranges::partition_point(lines.subspan(1), fits) - lines.begin();
}

bool IsRightToLeft(const ShapedText& text, const Line& line) {
    return line.begin < line.end && text.clusters[line.begin].inRightToLeftParagraph;
}

float GetWidth(const ShapedText& text) {
    return MakeLine(text, 0, text.clusters.size()).width;
}

}  // namespace

TextLayout::TextLayout(const ShapedText& text, const TextLayoutOptions& options) : text(text), options(options) {
    Fit();
    if (isOverflowing && options.ellipsis) Shorten();
    Place();
}

Vec2 TextLayout::Measure(const ShapedText& text, float lineSpacing) {
    return GetExtent(BreakLines(text, unlimited, false), lineSpacing);
}

Vec2 TextLayout::GetSize() const {
    return GetExtent(lines, options.lineSpacing) * scale;
}

// After full size, text that should stay on one line tries the exact ratio: a box 160 wide and a
// line of 200 give 0.8, above the bound of 0.75. Failing that, it bisects between `smallestScale`
// and 1.
void TextLayout::Fit() {
    if (TryScale(1, options.wrap)) return;
    float tooLarge = 1;
    if (!options.wrap) {
        const float oneLineScale = options.box.size.x / GetSize().x;
        const bool isEnough = oneLineScale < 1 && oneLineScale >= std::max(smallestOneLineScale, options.smallestScale);
        if (isEnough && TryScale(oneLineScale, false)) return;
    }
    // Without `wrap`, more lines are allowed only from 0.75 down, or at the smallest scale if that
    // lies between 0.75 and 1, as nothing smaller is left to try.
    const auto fits = [&](float share) {
        const bool isSmallest = share == options.smallestScale && share < 1;
        return TryScale(share, options.wrap || share <= smallestOneLineScale || isSmallest);
    };
    float fitting = options.smallestScale;
    if (!fits(fitting)) {
        isOverflowing = true;
        return;
    }
    // Seven halvings leave 1/128 of the span: from 0.5 to 1, about 0.004.
    for (int step = 0; step < fittingSteps; ++step) {
        const float middle = (fitting + tooLarge) / 2;
        (fits(middle) ? fitting : tooLarge) = middle;
    }
    // The last probe may have failed and left its own `scale` and `lines` behind, so the best one
    // is run again.
    fits(fitting);
}

// Sets `scale` and `lines` even when it returns false; overflowing text keeps the lines of its
// smallest scale that way. The room is divided by the scale, so a box 100 wide holds about 200
// units at 0.5.
bool TextLayout::TryScale(float share, bool wrap) {
    scale = share;
    const Vec2 room = Vec2(ToLimit(options.box.size.x), ToLimit(options.box.size.y)) / scale;
    lines = BreakLines(text, wrap ? room.x : unlimited, options.wrap);
    const bool breaksWordTooEarly = scale > options.smallestScale && std::ranges::any_of(lines, &Line::endsInsideWord);
    return !breaksWordTooEarly && GetExtent(lines, options.lineSpacing).x <= room.x &&
           GetTightHeight(lines, options.lineSpacing) <= room.y;
}

// Cuts by height first, then by width. The last line left is marked before the loop, so that it
// gets an ellipsis even if its own text fits.
void TextLayout::Shorten() {
    const Vec2 room = Vec2(ToLimit(options.box.size.x), ToLimit(options.box.size.y)) / scale;
    if (const size_t count = CountFittingLines(lines, options.lineSpacing, room.y); count < lines.size()) {
        lines.resize(count);
        lines.back().endsInEllipsis = true;
    }
    const float ellipsisWidth = GetWidth(*options.ellipsis);
    for (Line& line : lines) {
        if (!line.endsInEllipsis && line.width <= room.x) continue;
        size_t end = line.begin;
        // The ellipsis is counted first: with room 50, an ellipsis of 10 and clusters of 15, the
        // pen goes 10, 25, 40, and a third cluster would reach 55, so two stay.
        for (float pen = ellipsisWidth; end < line.end && pen + text.clusters[end].advance <= room.x; ++end) {
            pen += text.clusters[end].advance;
        }
        // After a full stop, the ellipsis would show as four dots.
        while (end > line.begin && (text.clusters[end - 1].isSpace || text.clusters[end - 1].isFullStop)) --end;
        line = MakeLine(text, line.begin, end);
        line.width += ellipsisWidth;
        line.endsInEllipsis = true;
    }
}

void TextLayout::Place() {
    const Rect& box = options.box;
    const Vec2 extent = GetSize();
    // Relies on the enum's rows of three: `Bottom` is 7, so column 1 gives 0.5 and row 2 gives 1.
    const float rightward = int(options.alignment) % 3 / 2.f;
    const float downward = int(options.alignment) / 3 / 2.f;
    const float left = box.min.x + (box.size.x - extent.x) * rightward;
    float top = box.GetMax().y - (box.size.y - extent.y) * downward;
    for (Line& line : lines) {
        // The block keeps its side of the box, but lines that read from the right start flush on the right.
        const float share = rightward == 0 && IsRightToLeft(text, line) ? 1 : rightward;
        const float height = line.size * options.lineSpacing * scale;
        line.start = {left + (extent.x - line.width * scale) * share, top - height / 2};
        top -= height;
        PlaceLine(line);
    }
}

void TextLayout::PlaceLine(const Line& line) {
    const bool isRightToLeft = IsRightToLeft(text, line);
    std::vector<PlacedCluster> clusters;
    std::vector<UBiDiLevel> levels;
    for (size_t i = line.begin; i < line.end; ++i) {
        clusters.push_back({&text, i});
        levels.push_back(text.clusters[i].level);
    }
    // Spaces at a line's end hang outside it, on the side where its paragraph ends.
    float hangingWidth = 0;
    for (size_t i = line.end; i > line.begin && text.clusters[i - 1].isSpace; --i) {
        levels[i - 1 - line.begin] = isRightToLeft;
        hangingWidth += text.clusters[i - 1].advance;
    }
    if (line.endsInEllipsis) {
        clusters.push_back({options.ellipsis, 0});
        levels.push_back(isRightToLeft);
    }

    std::vector<int32_t> order(levels.size());
    ubidi_reorderVisual(levels.data(), int32_t(levels.size()), order.data());
    // `order` lists logical positions from left to right. In a right-to-left line the hanging
    // spaces come first, so the pen starts that much further left. It also drops by half a
    // capital's height, 7.27 for size 20 at full scale, to reach the baseline.
    Vec2 pen = line.start - Vec2(isRightToLeft ? hangingWidth : 0, line.size * capitalHeight / 2) * scale;
    for (int32_t position : order) {
        PlacedCluster& cluster = placed.emplace_back(clusters[position]);
        cluster.pen = pen;
        pen.x += cluster.text->clusters[cluster.index].advance * scale;
    }
}

Rect TextLayout::GetCaret(size_t offset) const {
    // An offset at a line's end belongs to the next line. The search leaves out the last line and
    // thus returns it for offsets beyond all others.
    const auto line = std::find_if(lines.begin(), lines.end() - 1,
                                   [&](const Line& candidate) { return offset < GetOffsetOf(candidate.end); });
    return GetCaretIn(*line, offset);
}

Rect TextLayout::GetCaretIn(const Line& line, size_t offset) const {
    const float height = line.size * options.lineSpacing * scale;
    Rect caret{{line.start.x, line.start.y - height / 2}, {0, height}};
    if (line.begin == line.end) return caret;

    size_t index = line.begin;
    while (index + 1 < line.end && text.clusters[index].sourceEnd <= offset) ++index;
    const ShapedText::Cluster& cluster = text.clusters[index];
    // A cluster can span several bytes: offset 5 in one from 4 to 6 puts the caret halfway across.
    // Right-to-left clusters count from their right edge.
    const float read = (float(offset) - cluster.sourceBegin) / (cluster.sourceEnd - cluster.sourceBegin);
    const float share = std::clamp(cluster.IsRightToLeft() ? 1 - read : read, 0.f, 1.f);
    // The ellipsis is placed with an index of its own text, so the index alone could match the
    // wrong cluster.
    const auto isIt = [&](const PlacedCluster& other) { return other.text == &text && other.index == index; };
    caret.min.x = std::ranges::find_if(placed, isIt)->pen.x + cluster.advance * scale * share;
    return caret;
}

// Chooses the line by height alone, then the offset by horizontal distance, so a point far beside
// a line still lands in it. On a tie the earlier offset wins.
size_t TextLayout::FindCaret(Vec2 point) const {
    const Line& line = *std::ranges::min_element(
        lines, {}, [&](const Line& candidate) { return std::abs(candidate.start.y - point.y); });
    // The end of any other line is the start of the next.
    const size_t end = &line == &lines.back() ? line.end + 1 : line.end;
    size_t nearest = GetOffsetOf(line.begin);
    float nearestDistance = unlimited;
    for (size_t i = line.begin; i < end; ++i) {
        const float distance = std::abs(GetCaretIn(line, GetOffsetOf(i)).min.x - point.x);
        if (distance >= nearestDistance) continue;
        nearest = GetOffsetOf(i);
        nearestDistance = distance;
    }
    return nearest;
}

size_t TextLayout::GetOffsetOf(size_t cluster) const {
    if (cluster < text.clusters.size()) return text.clusters[cluster].sourceBegin;
    return text.clusters.empty() ? 0 : text.clusters.back().sourceEnd;
}
