#pragma once

// The badges that follow the player's inventory.
namespace InventoryBadges {

/// Computes the badges of the inventory and of the gacha again.
void UpdateInventoryRelatedStackCounts();
/// Computes the badge of the roster again.
void UpdateHangerStackCount();

}  // namespace InventoryBadges
