#include "engine/graphics/Display.h"

namespace {

Vec2 windowSize = Display::shortestSize;
Vec2 unitSize = Display::shortestSize;
float density = 1;

}  // namespace

Vec2 Display::GetUnitSize() {
    return unitSize;
}

Int2 Display::GetWindowSize() {
    return windowSize;
}

void Display::SetWindowSize(Int2 pixels, float pixelDensity) {
    windowSize = glm::max(pixels, 1);
    density = pixelDensity;
    // An even height keeps the middle of the screen on a whole unit.
    const float height = 2 * std::round(unitSize.x * windowSize.y / windowSize.x / 2);
    unitSize.y = std::clamp(height, shortestSize.y, tallestSize.y);
}

Rect Display::GetPictureRect() {
    const Vec2 scales = windowSize / unitSize;
    Vec2 size = glm::max(glm::round(unitSize * std::min(scales.x, scales.y)), 1.0f);
    // Rounding must not leave a seam of one pixel or unit at the window's edge.
    size = glm::mix(size, windowSize, glm::lessThanEqual(windowSize - size, Vec2(std::max(scales.x, 1.0f))));
    return {glm::floor((windowSize - size) / 2.0f), size};
}

float Display::GetPixelsPerUnit() {
    return GetPictureRect().size.x / unitSize.x;
}

Vec2 Display::WindowToScreenPoint(Vec2 windowPoint) {
    const Rect picture = GetPictureRect();
    const Vec2 pixel{windowPoint.x * density, windowSize.y - windowPoint.y * density};
    return (pixel - picture.min) * (unitSize / picture.size);
}

Vec2 Display::ScreenToWindowPoint(Vec2 screenPoint) {
    const Rect picture = GetPictureRect();
    const Vec2 pixel = picture.min + screenPoint * (picture.size / unitSize);
    return Vec2(pixel.x, windowSize.y - pixel.y) / density;
}
