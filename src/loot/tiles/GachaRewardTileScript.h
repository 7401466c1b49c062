#pragma once

#include "engine/scene/Component.h"

class ItemTileScript;
class Label;
struct GachaRewardTileData;

/// A tile of a gacha event's drop table: what a pull can give, and how much of it. A superstar leads to his poster.
class GachaRewardTileScript : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(const GachaRewardTileData& data);

private:
    Ref<ItemTileScript> item;
    Ref<Label> range;
};
