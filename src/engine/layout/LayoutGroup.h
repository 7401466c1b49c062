#pragma once

#include <vector>

#include "engine/base/Math.h"
#include "engine/layout/ILayoutElement.h"
#include "engine/scene/Component.h"

/// Sets the size or the place of rectangles. `Layout` runs it whenever something that it depends on has changed.
class LayoutController : public Component {
public:
    /// All widths are arranged before any height.
    virtual void Arrange(Axis axis) = 0;

    void OnEnable() override { MarkDirty(); }
    void OnDisable() override { MarkDirty(); }
    void OnRectChanged() override { MarkDirty(); }
    void OnChildrenChanged() override;

protected:
    void MarkDirty();
};

/// Places the children of its object that are switched on, and asks for the room that they need together.
/// Along an axis, places count from the left or from the top.
class LayoutGroup : public LayoutController, public ILayoutElement {
public:
    void Describe(Fields& f) override;

    /// Left, top, right, bottom.
    void SetPadding(Vec4 value);
    Vec2 GetSpacing() const { return spacing; }

    /// Carries out what `Arrange` has planned.
    void MoveChildren(Axis axis);

protected:
    /// Good until the next call.
    const std::vector<SceneObject*>& CollectChildren();
    float GetPaddingAlong(Axis axis) const { return padding[axis] + padding[axis + 2]; }
    float GetRoom(Axis axis) const;
    /// Where something of this size starts when it is aligned in the room.
    float Align(Axis axis, float size) const;
    /// Only notes the place: resizing a child runs its hooks, which may do anything to this group.
    void PlaceChild(SceneObject& child, Axis axis, float start, float size);

private:
    struct Place {
        Ref<SceneObject> child;
        float lowEdge;
        float size;
    };

    Vec4 padding{0};
    Vec2 spacing{0};
    /// The children go here when room is left: 0,0 is the upper left corner, 1,1 the lower right.
    Vec2 childAlignment{0.5f};
    std::vector<SceneObject*> children;
    std::vector<Place> planned;
};
