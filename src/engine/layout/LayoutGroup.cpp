#include "engine/layout/LayoutGroup.h"

#include "engine/layout/Layout.h"
#include "engine/layout/LayoutElement.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

void LayoutController::OnChildrenChanged() {
    Layout::MarkDirtyAnyway(GetObject());
}

void LayoutController::MarkDirty() {
    Layout::MarkDirty(GetObject());
}

void LayoutGroup::Describe(Fields& f) {
    LayoutController::Describe(f);
    FIELDS(f, padding, spacing, childAlignment);
}

void LayoutGroup::SetPadding(Vec4 value) {
    if (std::exchange(padding, value) != value) MarkDirty();
}

const std::vector<SceneObject*>& LayoutGroup::CollectChildren() {
    children.clear();
    for (const auto& child : GetObject().GetChildren()) {
        if (!child->IsActiveSelf() || !child->FindRect()) continue;
        const Ref<LayoutElement> element = child->GetComponent<LayoutElement>();
        if (!element || !element->IsEnabled() || !element->IgnoresLayout()) children.push_back(child.get());
    }
    return children;
}

float LayoutGroup::GetRoom(Axis axis) const {
    return GetRect().GetSize()[axis] - GetPaddingAlong(axis);
}

float LayoutGroup::Align(Axis axis, float size) const {
    return (GetRoom(axis) - size) * childAlignment[axis];
}

void LayoutGroup::PlaceChild(SceneObject& child, Axis axis, float start, float size) {
    const Rect& area = GetRect().GetLocalRect();
    const float offset = padding[axis] + start;
    planned.push_back({child, axis == Horizontal ? area.min.x + offset : area.GetMax().y - offset - size, size});
}

void LayoutGroup::MoveChildren(Axis axis) {
    std::vector<Place> places = std::exchange(planned, {});
    for (const auto& [child, lowEdge, size] : places) {
        if (!child || child->GetParent() != &GetObject()) continue;
        RectTransform& rect = child->GetRect();
        rect.DriveSize(axis, size);
        Vec3 position = rect.GetTransform().GetLocalPosition();
        position[axis] = lowEdge + size * rect.GetPivot()[axis];
        rect.GetTransform().SetLocalPosition(position);
    }
    places.clear();
    planned = std::move(places);  // for its memory
}
