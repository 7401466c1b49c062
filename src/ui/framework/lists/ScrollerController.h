#pragma once

#include "engine/templates/TemplateRef.h"
#include "ui/framework/lists/ListView.h"

/// A screen's list whose cells are all of one template and size: `{"use": "ui/list"}`. The screen hands it records
/// with `SetData` and calls `Reset`; each record fills the cell that comes to show it.
class ScrollerController : public ListDataSource {
public:
    using Records = std::vector<std::shared_ptr<ScrollerDataBase>>;

    Ref<ListView> myScroller;
    bool keepPositionOnReset = false;

    void Describe(Fields& f) override;

    const Records& GetData() const { return data; }
    /// Shown from the next `Reset` on.
    virtual void SetData(Records records);
    void Reset() { Reset(keepPositionOnReset); }
    /// Does nothing before the first `SetData`.
    void Reset(bool keepPosition);

    void SetCellViewTemplate(SceneObject& prototype);
    void SetCellViewTemplate(std::string shortName);
    Vec2 GetTileSize() const { return tileSize; }
    void SetTileSize(Vec2 size) { tileSize = size; }

    float GetScrollerPos() const { return myScroller->GetScrollPosition(); }
    void SetScrollerPos(float position) { myScroller->SetScrollPosition(position); }
    /// Brings the record's cell to the start of the view. For a record that is not listed, the list's start.
    void CenteringCell(const ScrollerDataBase& record);
    SceneObject& GetContainerRoot() const;
    std::vector<Ref<SceneObject>> GetActiveCells() const;

    int GetNumberOfCells() const override { return static_cast<int>(data.size()); }
    float GetCellViewSize(int dataIndex) override;
    Ref<ScrollerTileCellView> GetCellView(int dataIndex) override;

protected:
    /// The prototype of the cell that shows this record.
    virtual SceneObject& GetCellViewTemplate(const ScrollerDataBase* record);

private:
    TemplateRef<> cellViewTemplate;
    /// A short name, which overrules `cellViewTemplate` when the next cell is needed.
    std::string cellViewTemplateName;
    Vec2 tileSize{100};

    Records data;
    bool hasData = false;
};
