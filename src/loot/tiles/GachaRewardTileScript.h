#pragma once

#include "engine/scene/Component.h"

class ItemTileScript;
class Label;
struct GachaRewardTileData;

/// A tile of a gacha event's drop table: what a pull can give, how much of it, and the chance. A superstar leads to his
/// poster.
class GachaRewardTileScript : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(const GachaRewardTileData& data);
    /// In percent with one decimal, or with two where one would hide too much.
    static std::string DescribeChance(double chance);

private:
    Ref<ItemTileScript> item;
    Ref<Label> range, chance;
};
