#pragma once

#include <array>
#include <vector>

#include "engine/base/Math.h"

/// What is left of `rect` around `hole`: below, above, left and right of it. Any of them may be empty.
std::array<Rect, 4> CutOut(const Rect& rect, const Rect& hole);

/// The pixels that opaque graphics will paint over, gathered from front to back, so that what lies behind them need
/// not be drawn. All rectangles are in whole pixels.
class Covers {
public:
    void Clear() { covers.clear(); }
    void Add(const Rect& pixels);
    /// Appends rectangles that together are what no cover hides of `pixels`.
    void AppendUncovered(const Rect& pixels, std::vector<Rect>& parts, size_t firstCover = 0) const;

private:
    std::vector<Rect> covers;
};
