/*
 * Turns the safe area from window pixels into anchors relative to the picture, checked every frame
 * but set only on a change.
 */
#include "ui/framework/fitters/SetCanvasBounds.h"

#include "engine/graphics/Display.h"
#include "engine/scene/LiveComponents.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

void SetCanvasBounds::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, safeAreaRect);
}
COMPONENT(SetCanvasBounds);

Rect SetCanvasBounds::GetSafeArea() {
    return Neighbour<ISafeAreaSource>().GetSafeArea().value_or(Rect{Vec2(0), Vec2(Display::GetWindowSize())});
}

void SetCanvasBounds::ApplySafeArea(Rect area) {
    const Rect picture = Display::GetPictureRect();
    const Rect safe = area.Intersect(picture);
    if (!safeAreaRect || safe.IsEmpty()) return;
    // With a picture from 100 to 1100 and a safe area from 150 to 1100, the anchors run from 0.05
    // to 1.
    const Vec2 min = (safe.min - picture.min) / picture.size;
    const Vec2 max = (safe.GetMax() - picture.min) / picture.size;
    if (min != safeAreaRect->GetAnchorMin() || max != safeAreaRect->GetAnchorMax()) safeAreaRect->SetAnchors(min, max);
}
