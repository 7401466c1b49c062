#pragma once

#include "engine/scene/Component.h"

class ItemTileScript;
class Label;
class RewardEntry;

/// One line in a list of goods: the item's icon, its name and its count. A tap on the icon describes it.
class StoreOfferBonusTile : public Component {
public:
    /// Adds a line at the end of the column `list`.
    static Ref<StoreOfferBonusTile> Add(Ref<SceneObject> list, const RewardEntry& item);

    void Describe(Fields& f) override;

    /// Says that the item comes on top of what the offer sells.
    void MarkAsGift();

private:
    Ref<ItemTileScript> itemTile;
    Ref<Label> ItemDescription, ItemCount;
    Ref<SceneObject> giftMark;
};
