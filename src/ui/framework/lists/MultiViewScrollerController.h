#pragma once

#include <deque>

#include "core/util/Strings.h"
#include "ui/framework/lists/ScrollerController.h"

/// A list whose records each name their template: `{"use": "ui/mixed-list"}`. A template with a `minSize` along the
/// list has that size; any other is filled and laid out, hidden, once for each record. A record whose content changes
/// keeps its size, so make a new one.
class MultiViewScrollerController : public ScrollerController {
public:
    static constexpr size_t cacheSize = 1000;

    /// 0 where there is no `MultiViewScrollerData`.
    float GetCellViewSize(int dataIndex) override;
    /// The hidden cell on which the records of this template are measured.
    ScrollerTileCellView& GetAutoLayoutCellView(std::string_view templateName);

protected:
    SceneObject& GetCellViewTemplate(const ScrollerDataBase* record) override;
    /// When the cache is full, the oldest size goes.
    void CacheSize(std::shared_ptr<MultiViewScrollerData> record, float size);

private:
    SceneObject& GetPrototype(std::string_view templateName);
    float Measure(const std::shared_ptr<MultiViewScrollerData>& record);

    StringMap<Ref<SceneObject>> prototypes;
    StringMap<Ref<ScrollerTileCellView>> autoLayoutCellViews;
    Ref<SceneObject> autoLayoutRoot;

    std::unordered_map<const MultiViewScrollerData*, float> sizes;
    /// Oldest first. It keeps the records alive, so that no new one gets the address of a cached one.
    std::deque<std::shared_ptr<MultiViewScrollerData>> measuredRecords;
    float measuredBreadth = 0;
};
