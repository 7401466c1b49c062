/*
 * Drives an object's width and height, each by its own switch, to the preferred size measured from
 * its content when that axis is arranged.
 */
#include "engine/layout/SizeFitter.h"

#include "engine/layout/Layout.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

COMPONENT(SizeFitter);

void SizeFitter::Describe(Fields& f) {
    LayoutController::Describe(f);
    FIELDS(f, fitWidth, fitHeight, maxWidth, maxHeight);
}

void SizeFitter::SetFits(Axis axis, bool value) {
    // A value that is already set causes no new layout.
    if (std::exchange(axis == Horizontal ? fitWidth : fitHeight, value) == value) return;
    GetRect().ReleaseDrivenSize();
    MarkDirty();
}

void SizeFitter::Arrange(Axis axis) {
    if (Fits(axis)) GetRect().DriveSize(axis, Layout::Measure(GetObject(), axis).preferred);
}
