#pragma once

#include <array>
#include <optional>

#include "engine/scene/Transform.h"

/// An object's rectangle, anchored in its parent's. It places the object's transform at its pivot, and follows
/// when the transform is moved. Size and place are always up to date. Anchors and pivot are shares of a rectangle,
/// from (0, 0) at the lower left to (1, 1).
class RectTransform final : public Component {
public:
    void Describe(Fields& f) override;

    Vec2 GetAnchorMin() const { return anchorMin; }
    Vec2 GetAnchorMax() const { return anchorMax; }
    void SetAnchors(Vec2 min, Vec2 max);
    Vec2 GetPivot() const { return pivot; }
    void SetPivot(Vec2 share);
    /// From the anchors to the pivot.
    Vec2 GetAnchoredPosition() const { return anchoredPosition; }
    void SetAnchoredPosition(Vec2 position);
    /// How much bigger it is than the span of its anchors.
    Vec2 GetSizeDelta() const { return sizeDelta; }
    void SetSizeDelta(Vec2 delta);
    /// All of the above in one step.
    void Place(Vec2 newAnchorMin, Vec2 newAnchorMax, Vec2 position, Vec2 delta);

    Vec2 GetSize() const { return localRect.size; }
    void SetSize(Vec2 size) { SetSizeDelta(size - GetAnchorRect().size); }
    /// From the lower left anchor to that corner, and from the upper right anchor to that corner.
    Vec2 GetOffsetMin() const { return anchoredPosition - sizeDelta * pivot; }
    Vec2 GetOffsetMax() const { return GetOffsetMin() + sizeDelta; }
    void SetOffsets(Vec2 min, Vec2 max);
    /// Covers the parent's rectangle.
    void Fill() { Place(Vec2(0), Vec2(1), Vec2(0), Vec2(0)); }

    /// The size that it was given; 0 on an axis along which it stretches.
    Vec2 GetOwnSize() const { return glm::mix(Vec2(0), sizeDelta, glm::equal(anchorMin, anchorMax)); }
    /// A layout overrules the size on one axis, until the rectangle is given another size or other anchors.
    void DriveSize(int axis, float size);
    void ReleaseDrivenSize();

    /// In the object's own space, where the pivot is the origin.
    const Rect& GetLocalRect() const { return localRect; }
    /// The upright rectangle around its four corners in the world.
    Rect GetWorldRect() const;

private:
    friend class Lifecycle;
    friend class SceneObject;
    friend class Transform;

    Rect GetAnchorRect() const;
    Vec2 GetAnchorPoint() const;
    void Refresh();
    void FollowTransform();

    Vec2 anchorMin{0.5f};
    Vec2 anchorMax{0.5f};
    Vec2 pivot{0.5f};
    Vec2 anchoredPosition{0};
    Vec2 sizeDelta{0};
    std::array<std::optional<float>, 2> drivenSize;
    Rect localRect;
};
