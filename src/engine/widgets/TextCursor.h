#pragma once

#include <vector>

#include "engine/canvas/Graphic.h"

/// Draws the caret or the selection of an input field, as plain rectangles in its own space.
class TextCursor : public Graphic {
public:
    void SetRects(std::vector<Rect> value);

protected:
    void BuildMesh(CanvasMesh& mesh) override;

private:
    std::vector<Rect> rects;
};
