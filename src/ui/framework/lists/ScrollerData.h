#pragma once

#include <string_view>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class ScrollerTileCellView;

/// One entry of a list. A screen derives its records from this and fills a cell whenever one comes to show them.
class ScrollerDataBase {
public:
    virtual ~ScrollerDataBase() = default;

    /// The cell has shown other records before: set everything that may differ.
    Event<ScrollerTileCellView&, ScrollerDataBase&> dataPopulateCallback;
};

/// An entry of a `MultiViewScrollerController`, which chooses its own kind of cell.
class MultiViewScrollerData : public ScrollerDataBase {
public:
    /// The short name of the cell's template.
    virtual std::string_view GetTemplateName() const = 0;
};

/// Stands on the root of every cell of a `ListView`, which adds it where the template has none.
class ScrollerTileCellView : public Component {
public:
    const std::shared_ptr<ScrollerDataBase>& GetData() const { return data; }
    /// Has the record fill this cell.
    void SetData(std::shared_ptr<ScrollerDataBase> record);
    /// The place of its record in the list.
    int GetDataIndex() const { return dataIndex; }

private:
    friend class ListView;

    std::shared_ptr<ScrollerDataBase> data;
    int dataIndex = 0;
    ObjectId prototype;
};
