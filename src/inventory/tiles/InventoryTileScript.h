#pragma once

#include "engine/scene/Component.h"
#include "inventory/rules/InventoryListing.h"

class Image;
class Label;
class RegrowthCountdown;
class StackBubbleSpawner;

/// One item of the player's inventory: "frontEnd_inventory_tile", 144 x 176.
class InventoryTileScript : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const InventoryEntry& newEntry);
    const InventoryEntry& GetEntry() const { return entry; }

private:
    Ref<Image> ItemImage;
    Ref<Label> ItemName, ItemAmount;
    /// A token that opens a bag has a badge in place of its amount.
    Ref<StackBubbleSpawner> StackSpawner;
    Ref<RegrowthCountdown> timer;
    InventoryEntry entry;
};
