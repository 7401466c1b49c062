/*
 * Widens the tested rectangle about its centre: 100 by 20 takes hits over 100 by 56.
 */
#include "engine/widgets/HitArea.h"

COMPONENT(HitArea);

bool HitArea::IsHitAt(Vec2 localPoint) const {
    const Rect own = GetLocalRect();
    const Vec2 size = glm::max(own.size, leastSize);
    return Rect{own.GetCenter() - size * 0.5f, size}.Contains(localPoint) || Graphic::IsHitAt(localPoint);
}
