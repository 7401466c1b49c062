#pragma once

#include "engine/scene/Component.h"

class GachaEventData;
class TileList;

/// The drop table on a gacha event's own screen, under headings.
class GachaLootTableNestedScript : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(const GachaEventData& event);

private:
    Ref<TileList> list;
};
