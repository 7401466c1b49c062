/*
 * Computes sizes, positions and scales from a rectangle's current size and local rect. The setters
 * change the rectangle at once, while the stroke functions only return a scale for the caller to
 * apply.
 */
#include "core/scene/RectUtils.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/graphics/Display.h"
#include "engine/rendering/Camera.h"

namespace EngineUtils {

void SetWidth(RectTransform& rect, float width) {
    rect.SetSize({width, rect.GetSize().y});
}

void SetHeight(RectTransform& rect, float height) {
    rect.SetSize({rect.GetSize().x, height});
}

void SetLeftTopPosition(RectTransform& rect, Vec2 position) {
    // The corner is relative to the pivot. For a 100 by 40 rectangle with a central pivot it is
    // (-50, 20), so position (0, 0) puts the pivot at (50, -20).
    const Vec2 corner(rect.GetLocalRect().min.x, rect.GetLocalRect().GetMax().y);
    Transform& transform = rect.GetTransform();
    transform.SetLocalPosition(Vec3(position - corner, transform.GetLocalPosition().z));
}

Rect GetScreenRect(const RectTransform& rect) {
    const Ref<Canvas> canvas = Canvas::Of(rect.GetObject());
    const auto project = [&](Vec2 corner) {
        const Vec2 point = canvas->WorldToScreen(rect.GetTransform().TransformPoint(Vec3(corner, 0)));
        return Vec2(point.x, Display::GetUnitSize().y - point.y);
    };
    // Flipping y makes the local minimum the lower corner on screen, so the points are passed as
    // corners, not as minimum and maximum.
    return Rect::FromCorners(project(rect.GetLocalRect().min), project(rect.GetLocalRect().GetMax()));
}

Vec3 ConvertFromCameraCoordinates(Ref<Camera> destination, Ref<Camera> source, Vec3 point) {
    if (!destination || !source) return point;
    return destination->ScreenToWorldPoint(source->WorldToScreenPoint(point));
}

void FixImageAspect(Image& image, Vec2 frame, std::optional<bool> spriteFitToWidth) {
    const SpritePtr& sprite = image.GetSprite();
    // A height of 0 would make the division below fail.
    if (!sprite || sprite->GetSize().y <= 0) return;
    const float aspect = sprite->GetSize().x / sprite->GetSize().y;
    const bool fitToWidth = spriteFitToWidth.value_or(aspect >= 1);
    // A 200 by 100 sprite in a 300 by 300 frame has an aspect of 2 and becomes 300 by 150.
    image.GetRect().SetSize(fitToWidth ? Vec2(frame.x, frame.x / aspect) : Vec2(frame.y * aspect, frame.y));
}

Vec2 StrokeScaleViaScale(const RectTransform& rect, float scale, bool verticalBasis) {
    const float basis = verticalBasis ? rect.GetSize().y : rect.GetSize().x;
    // The padding is the total growth, not that of one side. A 200 by 100 rectangle with scale 1.1
    // on the vertical basis gets 10, hence a scale of (1.05, 1.1).
    return StrokeScaleViaPadding(rect, basis * (scale - 1));
}

Vec2 StrokeScaleViaPadding(const RectTransform& rect, float padding) {
    // Neither side may be 0, as each is a divisor.
    return (rect.GetSize() + padding) / rect.GetSize();
}

}  // namespace EngineUtils
