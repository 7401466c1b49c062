#pragma once

#include "engine/base/Math.h"

/// Where the upright picture lies in the window. A "screen point" anywhere in the engine is in the picture's units,
/// from its lower left corner, whatever the size of the window.
class Display {
public:
    /// The picture is always 640 units wide. Its height follows the window from 16:9 to 20:9.
    static constexpr Vec2 shortestSize{640, 1138};
    static constexpr Vec2 tallestSize{640, 1422};

    /// The picture's present size in units.
    static Vec2 GetUnitSize();

    /// Without a window it is `shortestSize`.
    static Int2 GetWindowSize();
    /// Where canvases exist already, `Canvas::FitAllToScreen` has to follow.
    static void SetWindowSize(Int2 pixels, float pixelDensity = 1);

    /// The picture in whole pixels, from the window's lower left corner.
    static Rect GetPictureRect();
    static float GetPixelsPerUnit();

    /// Window points are the window system's mouse positions, from the upper left corner.
    static Vec2 WindowToScreenPoint(Vec2 windowPoint);
    static Vec2 ScreenToWindowPoint(Vec2 screenPoint);
};
