#pragma once

#include "engine/base/EnumNames.h"
#include "engine/canvas/Sprite.h"

/// From where an image fills up. The two bars grow like `Left` and `Right`, but keep their round ends.
enum class FillMethod { Left, Right, Bottom, Top, Clockwise, CounterClockwise, Bar, BarFromRight };
ENUM_NAMES(FillMethod, Left, Right, Bottom, Top, Clockwise, CounterClockwise, Bar, BarFromRight);

/// How a picture without slices meets a rectangle of another shape.
enum class ImageFit { Stretch, KeepAspect, Cover };
ENUM_NAMES(ImageFit, Stretch, KeepAspect, Cover);

/// How a sprite is laid into a rectangle: fitted or sliced, then cut to its fill.
struct ImageShape {
    ImageFit fit = ImageFit::Stretch;
    FillMethod fillMethod = FillMethod::Left;
    float fillAmount = 1;
    /// Makes the corners and the ink of a sliced sprite smaller or larger.
    float sliceScale = 1;

    /// Without a sprite the shape is a plain rectangle.
    void AddTo(CanvasMesh& mesh, const Sprite* sprite, const Rect& rect, Color color) const;
};
