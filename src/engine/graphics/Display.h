#pragma once

#include "engine/base/Math.h"

/// Where the upright picture lies in the window. A "screen point" anywhere in the engine is in the picture's units,
/// from its lower left corner, whatever the size of the window.
class Display {
public:
    static constexpr Vec2 unitSize{640, 1138};

    /// Without a window it is `unitSize`.
    static Int2 GetWindowSize();
    static void SetWindowSize(Int2 pixels, float pixelDensity = 1);

    /// The picture in whole pixels, from the window's lower left corner.
    static Rect GetPictureRect();
    static float GetPixelsPerUnit();

    /// Window points are the window system's mouse positions, from the upper left corner.
    static Vec2 WindowToScreenPoint(Vec2 windowPoint);
    static Vec2 ScreenToWindowPoint(Vec2 screenPoint);
};
