/*
 * Works out a rectangle and the place of its transform from anchors, pivot, anchored position and
 * size. The setters store their values and call `Refresh`, which moves the transform, rebuilds
 * `localRect` and, if that changed, refreshes the children's rectangles before it tells the
 * object's components. A size driven by a layout takes precedence until `Place` gets other anchors
 * or another size.
 */
#include "engine/scene/RectTransform.h"

#include "engine/scene/Lifecycle.h"
#include "engine/templates/Fields.h"

void RectTransform::Describe(Fields& f) {
    // A clone gets no driven size, and its `localRect` comes from the `Refresh` in
    // `Lifecycle::CopyInto`.
    FIELDS(f, anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta);
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
    Place(min, max, anchoredPosition, sizeDelta);
}

void RectTransform::SetPivot(Vec2 share) {
    pivot = share;
    Refresh();
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
    Place(anchorMin, anchorMax, position, sizeDelta);
}

void RectTransform::SetSizeDelta(Vec2 delta) {
    Place(anchorMin, anchorMax, anchoredPosition, delta);
}

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    // With offsets 10 and -10 and a pivot of 0.5, the size delta is -20 and the position 10 - 20 *
    // 0.5 = 0.
    Place(anchorMin, anchorMax, min + (max - min) * pivot, max - min);
}

void RectTransform::Place(Vec2 newAnchorMin, Vec2 newAnchorMax, Vec2 position, Vec2 delta) {
    // Compared before the values are overwritten. A mere move keeps the driven size.
    const bool isResized = newAnchorMin != anchorMin || newAnchorMax != anchorMax || delta != sizeDelta;
    anchorMin = newAnchorMin;
    anchorMax = newAnchorMax;
    anchoredPosition = position;
    sizeDelta = delta;
    if (isResized) ReleaseDrivenSize();
    Refresh();
}

void RectTransform::DriveSize(int axis, float size) {
    // An axis not driven so far differs from any number, so its first size always refreshes.
    if (std::exchange(drivenSize[axis], size) != size) Refresh();
}

void RectTransform::ReleaseDrivenSize() {
    if (!drivenSize[0] && !drivenSize[1]) return;
    drivenSize = {};
    Refresh();
    // Told even if the size came out the same, since it is no longer driven.
    Lifecycle::Tell(GetObject(), &Component::OnRectChanged);
    if (const auto parent = GetObject().GetParent()) Lifecycle::Tell(*parent, &Component::OnChildrenChanged);
}

Rect RectTransform::GetWorldRect() const {
    const Vec2 min = localRect.min;
    const Vec2 max = localRect.GetMax();
    Vec2 low(std::numeric_limits<float>::max());
    Vec2 high(std::numeric_limits<float>::lowest());
    for (const Vec2 corner : {min, Vec2(min.x, max.y), max, Vec2(max.x, min.y)}) {
        const Vec2 point(GetTransform().TransformPoint(Vec3(corner, 0)));
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    return {low, high - low};
}

Rect RectTransform::GetAnchorRect() const {
    const SceneObject* parent = GetObject().GetParent().Get();
    if (!parent || !parent->FindRect()) return {};
    const Rect& room = parent->FindRect()->localRect;
    // In a parent 200 wide with its pivot in the middle, anchors 0.25 and 0.75 give min -100 + 50
    // = -50 and size 100.
    return {room.min + room.size * anchorMin, room.size * (anchorMax - anchorMin)};
}

Vec2 RectTransform::GetAnchorPoint() const {
    const Rect anchors = GetAnchorRect();
    return anchors.min + anchors.size * pivot;
}

void RectTransform::Refresh() {
    Transform& transform = GetTransform();
    const Vec3 position(GetAnchorPoint() + anchoredPosition, transform.localPosition.z);
    if (std::exchange(transform.localPosition, position) != position) transform.OnPoseChanged();

    const Vec2 anchored = GetAnchorRect().size + sizeDelta;
    const Vec2 size(drivenSize[0].value_or(anchored.x), drivenSize[1].value_or(anchored.y));
    // The pivot is the origin: width 120 and pivot 0.25 reach from -30 to 90.
    const Rect resized{-size * pivot, size};
    // Children depend on this rectangle alone, so if it is unchanged the descent ends here.
    if (std::exchange(localRect, resized) == resized) return;
    SceneObject& object = GetObject();
    object.MarkChanged();
    for (size_t i = 0; i < object.GetChildren().size();) {
        const SceneObject* child = object.GetChildren()[i].get();
        if (child->FindRect()) child->FindRect()->Refresh();
        const bool keptItsPlace = i < object.GetChildren().size() && object.GetChildren()[i].get() == child;
        i = keptItsPlace ? i + 1 : 0;  // a hook changed the children; those that are done cost little
    }
    Lifecycle::Tell(object, &Component::OnRectChanged);
}

void RectTransform::FollowTransform() {
    // The reverse of the sum in `Refresh`: with the anchor point at -50 and the transform at 30 it
    // gives 80, which leads back to 30.
    anchoredPosition = Vec2(GetTransform().GetLocalPosition()) - GetAnchorPoint();
}
