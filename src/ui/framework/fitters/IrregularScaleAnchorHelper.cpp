/*
 * Scales a rectangle's recorded offsets by the ratio of the parent's present size to its initial
 * one, whenever that size changes.
 */
#include "ui/framework/fitters/IrregularScaleAnchorHelper.h"

#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

void IrregularScaleAnchorHelper::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, initialParentSize);
}
COMPONENT(IrregularScaleAnchorHelper);

void IrregularScaleAnchorHelper::OnFrame() {
    const Vec2 parentSize = GetParentSize();
    // Empty before the first fit, so the first frame always fits.
    if (std::exchange(fittedParentSize, parentSize) == parentSize) return;
    Vec2 growth(1);
    for (const int axis : {0, 1}) {
        // An initial width of 200 and a present one of 300 turn an offset of 10 into 15. Scaling
        // starts from the recorded offsets, so rounding does not pile up.
        if (initialParentSize[axis] > 0) growth[axis] = parentSize[axis] / initialParentSize[axis];
    }
    GetRect().SetOffsets(initialMin * growth, initialMax * growth);
}

void IrregularScaleAnchorHelper::SetInitalValues() {
    initialParentSize = GetParentSize();
    RecordOffsets();
}

void IrregularScaleAnchorHelper::RecordOffsets() {
    initialMin = GetRect().GetOffsetMin();
    initialMax = GetRect().GetOffsetMax();
}

Vec2 IrregularScaleAnchorHelper::GetParentSize() const {
    return GetObject().GetParent()->GetRect().GetSize();
}
