#pragma once

#include "engine/layout/ILayoutElement.h"

class SceneObject;

/// Runs the layout groups and size fitters of the subtrees in which something changed.
class Layout {
public:
    /// The object's wishes or its children changed: it is laid out before the next picture.
    static void MarkDirty(SceneObject& object);
    /// `MarkDirty` takes what changes during the object's own layout for that layout's work. This does not.
    static void MarkDirtyAnyway(SceneObject& object);
    /// Lays out the object and everything below it at once, also while it is hidden.
    static void RebuildNow(SceneObject& object);
    /// Lays out all that is dirty; once a frame, after the late hooks. Inside a layout it does nothing.
    static void Update();

    /// What all layout elements of the object ask for together; only `flexible` may stay without a wish.
    static LayoutSize Measure(SceneObject& object, Axis axis);
};
