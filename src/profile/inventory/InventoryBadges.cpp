/*
 * Passes inventory and roster changes on to the stack counts, naming the bubbles to compute again;
 * without a StackCountManager instance the request is dropped.
 */
#include "profile/inventory/InventoryBadges.h"

#include "profile/StackCountManager.h"

namespace InventoryBadges {
namespace {

void Update(StackCountType type) {
    if (const auto badges = StackCountManager::Instance()) badges->UpdateStackBubble(type);
}

}  // namespace

void UpdateInventoryRelatedStackCounts() {
    Update(StackCountType::Stack_Inventory);
    Update(StackCountType::Stack_Loot);
}

void UpdateHangerStackCount() {
    Update(StackCountType::Stack_Roster);
}

}  // namespace InventoryBadges
