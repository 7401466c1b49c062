#include "tutorial/panel/ThingPlace.h"

#include "engine/input/HitTest.h"
#include "engine/input/Things.h"

std::optional<Rect> FindPlaceOn(SceneObject& sheet, SceneObject& thing) {
    const std::optional<Vec2> low = FindScreenPoint(thing, Vec2(0));
    const std::optional<Vec2> high = FindScreenPoint(thing, Vec2(1));
    if (!low || !high) return std::nullopt;
    return Rect::FromCorners(ScreenToLocalPoint(sheet, *low), ScreenToLocalPoint(sheet, *high));
}
