#pragma once

#include "engine/scene/Component.h"

class ItemTileScript;
class Label;
class RewardEntry;

/// One line in a list of goods: the item's icon, its name and its count. A tap on the icon describes it.
class StoreOfferBonusTile : public Component {
public:
    /// Adds a line at the end of the column `list`. A gift comes on top of what the offer sells, and is marked so.
    static void Add(Ref<SceneObject> list, const RewardEntry& item, bool isGift = false);

    void Describe(Fields& f) override;

private:
    Ref<ItemTileScript> itemTile;
    Ref<Label> ItemDescription, ItemCount;
    Ref<SceneObject> giftMark;
};
