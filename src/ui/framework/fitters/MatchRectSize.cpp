/*
 * Copies the size of `masterRect`, clamped per axis, to `slaveRect` in each frame in which both
 * are shown.
 */
#include "ui/framework/fitters/MatchRectSize.h"

#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

namespace {

bool IsShown(Ref<RectTransform> rect) {
    return rect && rect->GetObject().IsActiveInHierarchy();
}

}  // namespace

void MatchRectSize::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, slaveRect, masterRect, minSize, maxSize);
}
COMPONENT(MatchRectSize);

void MatchRectSize::OnFirstFrame() {
    if (!slaveRect) slaveRect = GetRect();
}

void MatchRectSize::OnFrame() {
    if (!IsShown(slaveRect) || !IsShown(masterRect)) return;
    Vec2 size = glm::max(masterRect->GetSize(), minSize);
    for (const int axis : {0, 1}) {
        // The maximum comes last and wins over a larger minimum: 100 and 80 give 80.
        if (maxSize[axis] >= 0) size[axis] = std::min(size[axis], maxSize[axis]);
    }
    // Compares with the size last given, not with the rectangle's present one.
    if (std::exchange(lastKnownSize, size) != size) slaveRect->SetSize(size);
}
