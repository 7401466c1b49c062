#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"
#include "loot/rules/GrabBagInfo.h"

class Image;
class Label;

/// One kind of thing that a bag can hold, with its amount or range. A tap describes it.
class GrabBagModalTileScript : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(GrabBagInfo::PoolGroup shownGroup);

private:
    void OnClickTile();

    Ref<Image> ItemImage;
    Ref<Label> DescriptionText;
    std::optional<GrabBagInfo::PoolGroup> group;
};
