/*
 * Gives each record of a list its own cell template and its own size along the list. A size comes
 * from a cache keyed by the record's address; on a miss, a hidden cell of the record's template
 * either yields its fixed minimum or is filled and laid out. The cache holds for one breadth of
 * the list, so a change of breadth empties it.
 */
#include "ui/framework/lists/MultiViewScrollerController.h"

#include "engine/layout/Layout.h"
#include "engine/layout/LayoutElement.h"
#include "engine/scene/RectTransform.h"
#include "ui/framework/screens/UITemplates.h"

COMPONENT(MultiViewScrollerController);

float MultiViewScrollerController::GetCellViewSize(int dataIndex) {
    if (dataIndex >= GetNumberOfCells()) return 0;
    const auto record = std::dynamic_pointer_cast<MultiViewScrollerData>(GetData()[dataIndex]);
    if (!record) return 0;

    // `Measure` lays cells out at `measuredBreadth`, so the new breadth must be stored before it
    // runs.
    if (const float breadth = myScroller->GetCellBreadth(); std::exchange(measuredBreadth, breadth) != breadth) {
        sizes.clear();
        measuredRecords.clear();
    }
    if (const auto cached = sizes.find(record.get()); cached != sizes.end()) return cached->second;
    const float size = Measure(record);
    CacheSize(record, size);
    return size;
}

float MultiViewScrollerController::Measure(const std::shared_ptr<MultiViewScrollerData>& record) {
    const Axis axis = myScroller->GetAxis();
    ScrollerTileCellView& cell = GetAutoLayoutCellView(record->GetTemplateName());
    const Ref<LayoutElement> element = cell.GetComponent<LayoutElement>();
    // A fixed size returns before the cell is filled, so measuring raises no
    // `dataPopulateCallback` for such a record.
    if (const float least = element ? element->GetLayoutSize(axis).min : 0; least > 0) return least;

    Vec2 size(measuredBreadth);
    // Along the list, the prototype's own size is just the starting value: the result is what the
    // filled cell prefers after its layout.
    size[axis] = GetPrototype(record->GetTemplateName()).GetRect().GetOwnSize()[axis];
    cell.GetRect().Place(Vec2(0), Vec2(0), Vec2(0), size);
    cell.SetData(record);
    Layout::RebuildNow(cell.GetObject());
    return Layout::Measure(cell.GetObject(), axis).preferred;
}

void MultiViewScrollerController::CacheSize(std::shared_ptr<MultiViewScrollerData> record, float size) {
    // Only a new key is queued, so a record stands in the queue once and both containers shrink
    // together. The 1000th record pushes out the oldest, which leaves 999.
    if (sizes.insert_or_assign(record.get(), size).second) measuredRecords.push_back(std::move(record));
    if (sizes.size() < cacheSize) return;
    sizes.erase(measuredRecords.front().get());
    measuredRecords.pop_front();
}

ScrollerTileCellView& MultiViewScrollerController::GetAutoLayoutCellView(std::string_view templateName) {
    if (!autoLayoutRoot) {
        autoLayoutRoot = SceneObject::Create("Auto Layout Root", GetObject());
        autoLayoutRoot->SetActive(false);
    }
    Ref<ScrollerTileCellView>& cell = autoLayoutCellViews[std::string(templateName)];
    if (!cell)
        cell = Instantiate(GetPrototype(templateName), autoLayoutRoot)->GetOrAddComponent<ScrollerTileCellView>();
    return *cell;
}

SceneObject& MultiViewScrollerController::GetCellViewTemplate(const ScrollerDataBase* record) {
    // The cast gives null for a null record as well, so that throws too.
    const auto* named = dynamic_cast<const MultiViewScrollerData*>(record);
    if (!named) Throw("MultiViewScrollerController contain data that's not of MultiViewScrollerData type");
    return GetPrototype(named->GetTemplateName());
}

// Asking the registry builds a path, which scrolling must not.
SceneObject& MultiViewScrollerController::GetPrototype(std::string_view templateName) {
    const auto known = prototypes.find(templateName);
    if (known != prototypes.end() && known->second) return *known->second;
    return *(prototypes[std::string(templateName)] = UITemplates::RequireTemplate(templateName));
}
