#pragma once

#include "engine/base/Math.h"
#include "engine/layout/ILayoutElement.h"
#include "engine/scene/Component.h"

/// Overrules the room that its object asks of a layout, or takes the object out of the layout.
/// A negative size states no wish.
class LayoutElement : public Component, public ILayoutElement {
public:
    void Describe(Fields& f) override;

    void SetMin(Axis axis, float size) { Change(minSize[axis], size); }
    void SetPreferred(Axis axis, float size) { Change(preferredSize[axis], size); }
    void SetFlexible(Axis axis, float share) { Change(flexibleSize[axis], share); }
    bool IgnoresLayout() const { return ignoreLayout; }
    void SetIgnoreLayout(bool value);

    LayoutSize GetLayoutSize(Axis axis) override { return {minSize[axis], preferredSize[axis], flexibleSize[axis]}; }
    int GetLayoutPriority() const override { return ownSizePriority + 1; }

    void OnEnable() override;
    void OnDisable() override;

private:
    void Change(float& field, float value);

    Vec2 minSize{-1};
    Vec2 preferredSize{-1};
    Vec2 flexibleSize{-1};
    bool ignoreLayout = false;
};
