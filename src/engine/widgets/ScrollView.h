#pragma once

#include "engine/base/Event.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/RectTransform.h"
#include "engine/widgets/ScrollAxis.h"

/// Moves a content that is larger than its viewport: by finger, with a glide and elastic ends, and by wheel.
/// The content's place is the only truth, so other code may move or resize it at any time.
class ScrollView : public Component, public IDragHandler, public IWheelHandler {
public:
    void Describe(Fields& f) override;

    /// A child of the viewport.
    Ref<RectTransform> content;
    /// The object's own rectangle when empty.
    Ref<RectTransform> viewport;
    bool horizontal = false;
    bool vertical = true;
    MovementType movementType = MovementType::Elastic;
    /// A drag across its direction goes to the drag handler above it, if there is one.
    bool passesCrossDrags = true;

    RectTransform& GetViewport() const { return viewport ? *viewport : GetRect(); }
    /// How far it is scrolled from the left and from the top.
    Vec2 GetOffset() const;
    /// The offset at the far ends.
    Vec2 GetRange() const;
    /// Jumps there, as far as the movement type allows, and stands still.
    void SetOffset(Vec2 offset);
    /// (0, 0) shows the content's lower left corner and (1, 1) its upper right.
    Vec2 GetNormalizedPosition() const;
    void SetNormalizedPosition(Vec2 position);
    /// Of the content, in units a second; y is up.
    Vec2 GetVelocity() const { return {-axes[0].velocity, axes[1].velocity}; }
    void SetVelocity(Vec2 velocity);
    bool IsDragging() const { return isDragging; }

    /// At most once a frame, with the normalized position.
    Event<Vec2> onValueChanged;

    void OnDisable() override;
    void OnLateFrame() override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent&) override { isDragging = false; }
    void OnWheel(PointerEvent& event) override;

private:
    bool Scrolls(int axis) const { return content && (axis == 0 ? horizontal : vertical); }
    Rect GetContentBounds() const;
    void ReadAxes();
    void MoveContent();
    void PlaceThumb();

    /// Shows which part of the content is in view; it is anchored in its track.
    Ref<RectTransform> thumb;

    std::array<ScrollAxis, 2> axes;
    bool isDragging = false;
    Vec2 dragStart{0};
    Vec2 toldOffset{0};
};
