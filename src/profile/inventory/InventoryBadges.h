#pragma once

// The numbers in the badges that the player's inventory decides. `StackCountManager` shows them.
namespace InventoryBadges {

/// The bag tokens for which there is a bag.
int GetTotalInventoryStackCount_r12();
/// The tokens of the bags that are offered now.
int GetTotalInventoryStackCount();
/// The pulls that the player can pay for in the current gacha events.
int GetActiveGachaTokenCount();
/// The superstars that can be recruited or activated, and the moves that can be upgraded.
int GetRosterStackCount();

/// Computes the badges of the inventory and of the gacha again.
void UpdateInventoryRelatedStackCounts();
/// Computes the badge of the roster again.
void UpdateHangerStackCount();

}  // namespace InventoryBadges
