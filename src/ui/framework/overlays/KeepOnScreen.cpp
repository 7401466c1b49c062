/*
 * Limits the position to the range in which the freshly laid out rectangle fits inside the
 * margins.
 */
#include "ui/framework/overlays/KeepOnScreen.h"

#include "engine/graphics/Display.h"
#include "engine/layout/Layout.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"

void KeepOnScreen(RectTransform& rect) {
    constexpr Vec2 margin{14, 34};
    Layout::RebuildNow(rect.GetObject());
    const Vec2 reach = Display::GetUnitSize() / 2.f - margin;
    const Vec2 lowest = -reach - rect.GetLocalRect().min;
    const Vec2 highest = reach - rect.GetLocalRect().GetMax();
    const Vec2 wanted(rect.GetTransform().GetPosition());
    // If the rectangle is larger than the room, `highest` wins over `lowest`, so its maximum edges
    // stay inside.
    rect.GetTransform().SetPosition(Vec3(glm::min(glm::max(wanted, lowest), highest), 0));
}
