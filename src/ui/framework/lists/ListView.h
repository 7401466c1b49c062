#pragma once

#include "engine/base/Math.h"
#include "engine/layout/ILayoutElement.h"
#include "engine/routines/Routine.h"
#include "ui/framework/lists/ListOffsets.h"
#include "ui/framework/lists/ScrollerData.h"

class ScrollView;

/// What a `ListView` asks about its entries.
class ListDataSource : public Component {
public:
    virtual int GetNumberOfCells() const = 0;
    /// Along the list.
    virtual float GetCellViewSize(int dataIndex) = 0;
    /// Takes a cell from `ListView::GetCellView` and fills it. Empty leaves a gap.
    virtual Ref<ScrollerTileCellView> GetCellView(int dataIndex) = 0;
};

/// Shows a list of any length in the `ScrollView` beside it. Only the cells in view exist; those that leave it wait,
/// switched off, in a pool for each template. Screens use it through a `TileList`.
class ListView : public Component {
public:
    /// After the scroll view has moved, so that no frame shows a gap.
    static constexpr int executionOrder = 1;

    float spacing = 0;
    /// Left, top, right, bottom. Across the list, cells are stretched to what this leaves.
    Vec4 padding{0};
    /// Cells that leave room in the view stand in its middle.
    bool isCentred = false;
    /// For a template: cells stand at the view's end, and keep their distance from it when the view or the list grows.
    bool standsAtEnd = false;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnLateFrame() override;

    void SetDataSource(Ref<ListDataSource> value) { dataSource = value; }
    /// Asks for the count and all sizes again, and fills the cells in view anew. It lifts a lock.
    void ReloadData(bool keepPosition);
    /// For the data source: a free cell made from this prototype, or a new one.
    Ref<ScrollerTileCellView> GetCellView(SceneObject& prototype, int dataIndex);
    /// For a data source that builds its cells itself: a free cell that was made for this `kind`, or a new empty one.
    Ref<ScrollerTileCellView> GetEmptyCellView(ObjectId kind, int dataIndex);

    ScrollView& GetScrollView() const;
    /// The parent of the cells.
    RectTransform& GetContainer() const;
    Axis GetAxis() const;
    /// The size of every cell across the list.
    float GetCellBreadth() const;
    /// The cells in view, in the list's order.
    std::vector<Ref<SceneObject>> GetActiveCells() const;

    float GetScrollPosition() const;
    /// Kept between 0 and `GetScrollSize`.
    void SetScrollPosition(float position);
    float GetScrollSize() const;
    /// Brings that cell to the start of the view, or as near as the list's end allows.
    void JumpToDataIndex(int dataIndex);
    void JumpToEnd() { SetScrollPosition(GetScrollSize()); }
    /// For the tutorial: jumps there and, once the list is at rest, stops it from scrolling. Cells can still be tapped.
    void LockAt(int dataIndex);

private:
    void MeasureCells();
    void ShowCellsInView();
    Ref<ScrollerTileCellView> ShowCell(int dataIndex);
    Ref<ScrollerTileCellView> TakeCell(ObjectId kind, Ref<SceneObject> prototype, int dataIndex);
    void PlaceCell(RectTransform& cell, int dataIndex) const;
    void Recycle(Ref<ScrollerTileCellView> cell);
    void RecycleOutside(CellRange kept);
    Routine LockWhenAtRest();
    void Unlock();

    Ref<ScrollView> scrollView;
    Ref<ListDataSource> dataSource;
    ListOffsets offsets;
    float measuredBreadth = 0;
    /// From the start of the content to the first cell.
    float lead = 0;

    CellRange shownRange;
    /// One for each index of `shownRange`.
    std::vector<Ref<ScrollerTileCellView>> shown;
    std::unordered_map<ObjectId, std::vector<Ref<ScrollerTileCellView>>> freeCellsByPrototype;

    /// A cell that is being filled may ask for a reload, which then waits for the late frame.
    bool isAskingSource = false;
    std::optional<bool> waitingReloadKeepsPosition;

    bool isLocked = false;
    RoutineHandle locking;
};
