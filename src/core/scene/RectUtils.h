#pragma once

#include <optional>

#include "engine/scene/RectTransform.h"

class Camera;
class Image;

// Sizes and places of rectangles. Resizing keeps the pivot where it is.
namespace EngineUtils {

void SetWidth(RectTransform& rect, float width);
void SetHeight(RectTransform& rect, float height);
/// Moves the rectangle so that its upper left corner lies at that point of its parent's space.
void SetLeftTopPosition(RectTransform& rect, Vec2 position);

/// Where it is seen, measured from the screen's upper left corner with y downwards. It must be on a canvas.
Rect GetScreenRect(const RectTransform& rect);
/// The point that `destination` sees where `source` sees `point`, at the same depth. Without both, `point` itself.
Vec3 ConvertFromCameraCoordinates(Ref<Camera> destination, Ref<Camera> source, Vec3 point);

/// Sizes the image to the width or the height of `frame`, in its sprite's proportions. Left to itself, it fits the
/// sprite's longer side.
void FixImageAspect(Image& image, Vec2 frame, std::optional<bool> spriteFitToWidth = {});

// Scales that grow a rectangle by the same amount both ways, so that a stroke behind it is even all round.

/// The height, or else the width, grows by `scale`.
Vec2 StrokeScaleViaScale(const RectTransform& rect, float scale, bool verticalBasis);
Vec2 StrokeScaleViaPadding(const RectTransform& rect, float padding);

}  // namespace EngineUtils
