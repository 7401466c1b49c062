#include "inventory/InventoryModals.h"

void InventoryModals::ShowReward(const RewardEntry&, bool) {}

void InventoryModals::ShowLoot(const CurrencyData&, int, bool) {}

void InventoryModals::ShowGrabBag(const GrabBag&, int, bool) {}

void InventoryModals::ShowGeneric(std::string, std::string, std::string) {}

bool InventoryModals::IsRedeemableForLoot(std::string_view) {
    return false;
}
