#include "ui/framework/lists/ListView.h"

#include "engine/base/Guard.h"
#include "engine/layout/Layout.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/widgets/ScrollView.h"

namespace {

constexpr float lockPause = 0.2f;
constexpr float restingSpeed = 0.1f;
/// Ink and badges reach so far beyond a cell's rectangle.
constexpr float overhang = 12;
constexpr Vec2 upperLeft{0, 1};

Axis Across(Axis axis) {
    return axis == Horizontal ? Vertical : Horizontal;
}

/// Hangs `rect` on the start of its parent and stretches it across. `corner` counts to the right and down.
void PlaceAlong(Axis axis, RectTransform& rect, Vec2 corner, Vec2 sizeDelta) {
    const Vec2 anchorMin = axis == Horizontal ? Vec2(0) : upperLeft;
    const Vec2 anchorMax = axis == Horizontal ? upperLeft : Vec2(1);
    const Vec2 toPivot = (rect.GetPivot() - upperLeft) * sizeDelta;
    rect.Place(anchorMin, anchorMax, Vec2(corner.x, -corner.y) + toPivot, sizeDelta);
}

}  // namespace

void ListView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, scrollView, spacing, padding, isCentred, standsAtEnd);
}
COMPONENT(ListView);

// The container hangs on the side where the cells stand, so that side stays in view when the view changes its length.
void ListView::OnCreate() {
    scrollView->vertical = !scrollView->horizontal;
    const Axis axis = GetAxis();
    Vec2 pivot = upperLeft;
    if (standsAtEnd) pivot[axis] = 1 - pivot[axis];
    Vec2 anchorMin(0), anchorMax(1);
    anchorMin[axis] = anchorMax[axis] = pivot[axis];
    GetContainer().SetPivot(pivot);
    GetContainer().Place(anchorMin, anchorMax, Vec2(0), Vec2(0));
}

void ListView::OnEnable() {
    if (isLocked) locking = StartRoutine(LockWhenAtRest());
}

// Sizes may depend on the breadth, which a list that is loaded before its first layout does not know yet.
void ListView::OnLateFrame() {
    if (const auto keepPosition = std::exchange(waitingReloadKeepsPosition, {})) return ReloadData(*keepPosition);
    if (dataSource && measuredBreadth != GetCellBreadth()) MeasureCells();
    ShowCellsInView();
}

void ListView::ReloadData(bool keepPosition) {
    if (isAskingSource) {
        waitingReloadKeepsPosition = keepPosition;
        return;
    }
    Unlock();
    Layout::Update();
    MeasureCells();
    const float position = keepPosition ? GetScrollPosition() : 0;
    // A list that grows under the finger glides on.
    if (keepPosition && position <= GetScrollSize()) return ShowCellsInView();
    SetScrollPosition(position);
}

void ListView::MeasureCells() {
    RecycleOutside({});
    measuredBreadth = GetCellBreadth();
    offsets = ListOffsets(spacing);
    isAskingSource = true;
    Guarded(this, "Measuring the cells", [this] {
        const int count = dataSource ? dataSource->GetNumberOfCells() : 0;
        for (int index = 0; index < count; ++index) offsets.Append(dataSource->GetCellViewSize(index));
    });
    isAskingSource = false;

    const Axis axis = GetAxis();
    lead = padding[axis];
    if (isCentred) lead = std::max(lead, (scrollView->GetViewport().GetSize()[axis] - offsets.GetLength()) / 2);
    Vec2 sizeDelta(0);
    sizeDelta[axis] = lead + offsets.GetLength() + padding[axis + 2];
    GetContainer().SetSizeDelta(sizeDelta);
}

void ListView::ShowCellsInView() {
    if (isAskingSource || !dataSource) return;
    const Axis axis = GetAxis();
    const float from = GetScrollPosition() - lead;
    const float to = from + scrollView->GetViewport().GetSize()[axis];
    const CellRange wanted = offsets.FindBetween(from - overhang, to + overhang);
    if (wanted == shownRange) return;

    RecycleOutside(wanted);
    isAskingSource = true;
    while (shownRange.first > wanted.first) shown.insert(shown.begin(), ShowCell(--shownRange.first));
    while (shownRange.end < wanted.end) shown.push_back(ShowCell(shownRange.end++));
    isAskingSource = false;
}

Ref<ScrollerTileCellView> ListView::ShowCell(int dataIndex) {
    Ref<ScrollerTileCellView> cell;
    if (dataSource) Guarded(this, "Showing a cell", [&] { cell = dataSource->GetCellView(dataIndex); });
    return cell;
}

Ref<ScrollerTileCellView> ListView::GetCellView(SceneObject& prototype, int dataIndex) {
    return TakeCell(prototype.GetId(), prototype, dataIndex);
}

Ref<ScrollerTileCellView> ListView::GetEmptyCellView(ObjectId kind, int dataIndex) {
    return TakeCell(kind, nullptr, dataIndex);
}

Ref<ScrollerTileCellView> ListView::TakeCell(ObjectId kind, Ref<SceneObject> prototype, int dataIndex) {
    auto& freeCells = freeCellsByPrototype[kind];
    Ref<ScrollerTileCellView> cell;
    for (; !cell && !freeCells.empty(); freeCells.pop_back()) cell = freeCells.back();
    if (!cell) {
        SceneObject& parent = GetContainer().GetObject();
        const Ref<SceneObject> made = prototype ? Instantiate(*prototype, parent) : SceneObject::Create("Line", parent);
        cell = made->GetOrAddComponent<ScrollerTileCellView>();
        cell->prototype = kind;
    }
    cell->dataIndex = dataIndex;
    PlaceCell(cell->GetRect(), dataIndex);
    cell->GetObject().SetActive(true);
    return cell;
}

void ListView::PlaceCell(RectTransform& cell, int dataIndex) const {
    const Axis axis = GetAxis();
    Vec2 corner(padding);
    corner[axis] = lead + offsets.GetStart(dataIndex);
    Vec2 sizeDelta(-padding[0] - padding[2], -padding[1] - padding[3]);
    sizeDelta[axis] = offsets.GetSize(dataIndex);
    PlaceAlong(axis, cell, corner, sizeDelta);
}

void ListView::RecycleOutside(CellRange kept) {
    for (; !shown.empty() && !kept.Contains(shownRange.end - 1); --shownRange.end) {
        Recycle(shown.back());
        shown.pop_back();
    }
    for (; !shown.empty() && !kept.Contains(shownRange.first); ++shownRange.first) {
        Recycle(shown.front());
        shown.erase(shown.begin());
    }
    if (shown.empty()) shownRange = {kept.first, kept.first};
}

void ListView::Recycle(Ref<ScrollerTileCellView> cell) {
    if (!cell) return;
    freeCellsByPrototype[cell->prototype].push_back(cell);
    cell->GetObject().SetActive(false);
}

ScrollView& ListView::GetScrollView() const {
    return *scrollView;
}

RectTransform& ListView::GetContainer() const {
    return *scrollView->content;
}

Axis ListView::GetAxis() const {
    return scrollView->horizontal ? Horizontal : Vertical;
}

float ListView::GetCellBreadth() const {
    const Axis across = Across(GetAxis());
    return scrollView->GetViewport().GetSize()[across] - padding[across] - padding[across + 2];
}

std::vector<Ref<SceneObject>> ListView::GetActiveCells() const {
    std::vector<Ref<SceneObject>> cells;
    for (const Ref<ScrollerTileCellView> cell : shown) {
        if (cell) cells.push_back(cell->GetObject());
    }
    return cells;
}

float ListView::GetScrollPosition() const {
    return scrollView->GetOffset()[GetAxis()];
}

void ListView::SetScrollPosition(float position) {
    scrollView->SetOffset(Vec2(position));
    ShowCellsInView();
}

float ListView::GetScrollSize() const {
    return scrollView->GetRange()[GetAxis()];
}

void ListView::JumpToDataIndex(int dataIndex) {
    SetScrollPosition(offsets.GetStart(std::clamp(dataIndex, 0, offsets.GetCount())));
}

void ListView::LockAt(int dataIndex) {
    Unlock();
    JumpToDataIndex(dataIndex);
    isLocked = true;
    if (IsActiveAndEnabled()) locking = StartRoutine(LockWhenAtRest());
}

Routine ListView::LockWhenAtRest() {
    co_await RealSeconds(lockPause);
    while (scrollView->IsDragging() || glm::length(scrollView->GetVelocity()) > restingSpeed) co_await NextFrame();
    scrollView->SetEnabled(false);
}

void ListView::Unlock() {
    if (!std::exchange(isLocked, false)) return;
    locking.Stop();
    scrollView->SetEnabled(true);
}
