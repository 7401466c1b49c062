/*
 * Connects a screen's records to a `ListView`. `SetData` only stores them; `Reset` makes the list
 * ask for the count, sizes and cells again. For each cell, the list calls back into `GetCellView`,
 * which picks a prototype, takes a cell from the list and has the record fill it.
 */
#include "ui/framework/lists/ScrollerController.h"

#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"

void ScrollerController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, myScroller, keepPositionOnReset, cellViewTemplate, cellViewTemplateName, tileSize);
}
COMPONENT(ScrollerController);

void ScrollerController::SetData(Records records) {
    data = std::move(records);
    hasData = true;
}

void ScrollerController::Reset(bool keepPosition) {
    if (!hasData) return;
    myScroller->SetDataSource(this);
    myScroller->ReloadData(keepPosition);
    // This has to follow the reload, which would lift the lock.
    if (!Neighbour<ITutorial>().IsFTUEComplete()) myScroller->LockAt(0);
}

void ScrollerController::SetCellViewTemplate(SceneObject& prototype) {
    cellViewTemplate = TemplateRef<>(prototype);
    // A name left here would overrule the prototype just set.
    cellViewTemplateName.clear();
}

void ScrollerController::SetCellViewTemplate(std::string shortName) {
    cellViewTemplateName = std::move(shortName);
}

void ScrollerController::CenteringCell(const ScrollerDataBase& record) {
    // Records are compared by address, so another object with equal content counts as not listed.
    const auto found = std::ranges::find(data, &record, &Records::value_type::get);
    myScroller->JumpToDataIndex(found == data.end() ? 0 : static_cast<int>(found - data.begin()));
}

SceneObject& ScrollerController::GetContainerRoot() const {
    return myScroller->GetContainer().GetObject();
}

std::vector<Ref<SceneObject>> ScrollerController::GetActiveCells() const {
    return myScroller ? myScroller->GetActiveCells() : std::vector<Ref<SceneObject>>();
}

float ScrollerController::GetCellViewSize(int) {
    return tileSize[myScroller->GetAxis()];
}

Ref<ScrollerTileCellView> ScrollerController::GetCellView(int dataIndex) {
    if (dataIndex >= GetNumberOfCells()) return nullptr;  // fewer records were set, and the reset is still to come
    // The shared pointer is copied, so the record outlives a fill that calls `SetData` and
    // replaces `data`.
    const std::shared_ptr<ScrollerDataBase> record = data[dataIndex];
    const Ref<ScrollerTileCellView> cell = myScroller->GetCellView(GetCellViewTemplate(record.get()), dataIndex);
    cell->SetData(record);
    return cell;
}

SceneObject& ScrollerController::GetCellViewTemplate(const ScrollerDataBase*) {
    // The call stores the prototype and clears the name, so a name is looked up once, not for each
    // cell.
    if (!cellViewTemplateName.empty()) SetCellViewTemplate(UITemplates::RequireTemplate(cellViewTemplateName));
    const Ref<SceneObject> prototype = cellViewTemplate.FindPrototype();
    if (!prototype) Throw("The list has no template for its cells");
    return *prototype;
}
