/*
 * Scrolls by letting two `ScrollAxis` objects work out the motion while the content's transform
 * keeps the actual place. `ReadAxes` takes over place, sizes and movement type, an axis then
 * jumps, drags or glides, and `MoveContent` writes the difference back. Input handlers act between
 * frames; `OnLateFrame` measures or glides, places the thumb and tells listeners. Axes count right
 * and down, transforms right and up, and `contentDirection` converts between the two.
 */
#include "engine/widgets/ScrollView.h"

#include "engine/base/Clock.h"
#include "engine/input/HitTest.h"
#include "engine/input/PointerHandlers.h"
#include "engine/layout/Layout.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

namespace {

constexpr float wheelStep = 96;
/// A finger that catches the content at this speed only wants it to stop.
constexpr float catchSpeed = 120;
/// Smaller differences are rounding errors.
constexpr float leastMove = 0.01f;
constexpr float leastThumbShare = 0.1f;
/// Offsets count to the right and downwards, so the content moves left and up.
constexpr Vec2 contentDirection{-1, 1};

}  // namespace

void ScrollView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, content, viewport, horizontal, vertical, movementType, passesCrossDrags, thumb);
}
COMPONENT(ScrollView);

// In the coordinates of the content's parent, the viewport, so it can be compared with the view's
// local rectangle. Scale counts, rotation does not.
Rect ScrollView::GetContentBounds() const {
    const Transform& transform = content->GetTransform();
    const Vec2 scale(transform.GetLocalScale());
    return {Vec2(transform.GetLocalPosition()) + content->GetLocalRect().min * scale, content->GetSize() * scale};
}

// Content that is smaller than the view rests where its pivot says.
Vec2 ScrollView::GetOffset() const {
    if (!content) return Vec2(0);
    const Rect view = GetViewport().GetLocalRect();
    const Rect bounds = GetContentBounds();
    // Zero where the content is larger. A content 100 high with its pivot at the top, in a view of
    // 400, has a slack of 300 and rests at the upper edge with offset 0.
    const Vec2 slack = glm::max(view.size - bounds.size, 0.0f);
    const Vec2 fromLowerLeft = view.min + slack * content->GetPivot() - bounds.min;
    return {fromLowerLeft.x, GetRange().y - fromLowerLeft.y};
}

Vec2 ScrollView::GetRange() const {
    return content ? glm::max(GetContentBounds().size - GetViewport().GetSize(), 0.0f) : Vec2(0);
}

void ScrollView::SetOffset(Vec2 offset) {
    // Sizes must be up to date before `ReadAxes` takes the range that `JumpTo` limits the offset
    // to.
    Layout::Update();
    ReadAxes();
    for (int axis : {0, 1}) axes[axis].JumpTo(offset[axis]);
    MoveContent();
}

Vec2 ScrollView::GetNormalizedPosition() const {
    const Vec2 range = GetRange();
    const Vec2 offset = GetOffset();
    // Where there is nothing to scroll, this gives the left and upper ends instead of dividing by
    // zero. An offset of 150 in a range of 600 gives y = 0.75.
    return {range.x > 0 ? offset.x / range.x : 0, range.y > 0 ? 1 - offset.y / range.y : 1};
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
    // `GetRange` is evaluated before `SetOffset` runs its own update, so the layout has to be
    // brought up to date here too.
    Layout::Update();
    SetOffset(Vec2(position.x, 1 - position.y) * GetRange());
}

void ScrollView::SetVelocity(Vec2 velocity) {
    for (int axis : {0, 1}) axes[axis].velocity = Scrolls(axis) ? velocity[axis] * contentDirection[axis] : 0;
}

void ScrollView::OnDisable() {
    // Otherwise a view that is enabled again would go on measuring a drag instead of gliding.
    isDragging = false;
    SetVelocity(Vec2(0));
}

void ScrollView::OnLateFrame() {
    const float seconds = World::GetClock().GetRealFrameTime();
    // Comes first, so that what other code did to the content is taken over before the axes move
    // on from it.
    ReadAxes();
    for (int axis : {0, 1}) {
        if (Scrolls(axis)) isDragging ? axes[axis].MeasureVelocity(seconds) : axes[axis].Glide(seconds);
    }
    MoveContent();
    PlaceThumb();
    // Slow movement is not lost: `toldOffset` changes only when listeners are told, so small steps
    // add up.
    if (glm::distance(GetOffset(), toldOffset) < leastMove) return;
    toldOffset = GetOffset();
    onValueChanged.Raise(GetNormalizedPosition());
}

void ScrollView::OnPotentialDrag(PointerEvent& event) {
    // Read before the speed is cleared below. The finger that stops fast content must not also
    // click what lies under it.
    if (glm::length(GetVelocity()) > catchSpeed) event.eligibleForClick = false;
    SetVelocity(Vec2(0));
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
    const int dragAxis = std::abs(event.delta.x) > std::abs(event.delta.y) ? 0 : 1;
    const Ref<SceneObject> above = FindHandler<IDragHandler>(GetObject().GetParent());
    if (passesCrossDrags && above && !Scrolls(dragAxis)) {
        // The event is handed over for good; `isDragging` stays false, so this view ignores the
        // drag.
        event.dragTarget = above;
        return SendEvent(above, &IDragHandler::OnBeginDrag, event);
    }
    isDragging = true;
    // Goes back to where the finger was before this move, so that the first `OnDrag` includes it.
    dragStart = ScreenToLocalPoint(GetViewport().GetObject(), event.position - event.delta);
    // `BeginDrag` needs the current limits and view length to work out the pull of content caught
    // beyond an end.
    ReadAxes();
    for (ScrollAxis& axis : axes) axis.BeginDrag();
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (!isDragging) return;
    // The whole way since the start, not a step, so errors do not add up. A finger that goes up by
    // 50 raises the vertical offset by 50; one that goes right by 30 lowers the horizontal one by
    // 30.
    const Vec2 travel = (ScreenToLocalPoint(GetViewport().GetObject(), event.position) - dragStart) * contentDirection;
    ReadAxes();
    for (int axis : {0, 1}) axes[axis].Drag(travel[axis]);
    MoveContent();
}

// The plain wheel also moves a view that only scrolls sideways, unless it lies in one that scrolls up and down.
void ScrollView::OnWheel(PointerEvent& event) {
    const Ref<SceneObject> above = FindHandler<IWheelHandler>(GetObject().GetParent());
    if (!vertical && above && std::abs(event.wheel.y) > std::abs(event.wheel.x)) {
        return SendEvent(above, &IWheelHandler::OnWheel, event);
    }
    // With `vertical`, a wheel of (0, -1) pushes 96 down; in a view that only scrolls sideways it
    // pushes 96 to the right.
    const Vec2 notches = vertical ? Vec2(event.wheel.x, -event.wheel.y) : Vec2(event.wheel.x - event.wheel.y, 0);
    ReadAxes();
    for (int axis : {0, 1}) {
        // Only sets a speed; the content moves when `OnLateFrame` glides.
        if (Scrolls(axis)) axes[axis].Push(notches[axis] * wheelStep);
    }
}

void ScrollView::ReadAxes() {
    const Vec2 offset = GetOffset();
    const Vec2 range = GetRange();
    for (int axis : {0, 1}) {
        // `Shift` also moves the start of a drag and the measured place, so a move by other code
        // is not mistaken for speed. Smaller differences stay in the axis: `MoveContent` leaves
        // them out until they add up to a visible step.
        if (std::abs(offset[axis] - axes[axis].offset) >= leastMove) axes[axis].Shift(offset[axis] - axes[axis].offset);
        axes[axis].range = range[axis];
        axes[axis].viewLength = GetViewport().GetSize()[axis];
        axes[axis].movement = movementType;
    }
}

void ScrollView::MoveContent() {
    const Vec2 offset = GetOffset();
    const Vec2 move(Scrolls(0) ? axes[0].offset - offset.x : 0, Scrolls(1) ? axes[1].offset - offset.y : 0);
    if (glm::length(move) < leastMove) return;
    content->SetAnchoredPosition(content->GetAnchoredPosition() + move * contentDirection);
}

void ScrollView::PlaceThumb() {
    if (!thumb) return;
    const ScrollAxis& axis = axes[1];
    thumb->GetObject().SetActive(vertical && axis.range > leastMove);
    // Also keeps a range of zero out of the division below.
    if (!thumb->GetObject().IsActiveSelf()) return;
    const float share = std::max(axis.viewLength / (axis.viewLength + axis.range), leastThumbShare);
    // A view of 400 with a range of 600 gives a share of 0.4; at offset 300 the thumb reaches from
    // 0.3 to 0.7 of its track. The clamp keeps it inside while the content is pulled beyond an
    // end.
    const float top = 1 - (1 - share) * std::clamp(axis.offset / axis.range, 0.0f, 1.0f);
    const Vec2 min(0, top - share);
    const Vec2 max(1, top);
    if (min != thumb->GetAnchorMin() || max != thumb->GetAnchorMax()) thumb->SetAnchors(min, max);
}
