#pragma once

#include <string>
#include <string_view>

class CurrencyData;
class RewardEntry;

// The ways to the popup "frontEnd_inventory_modal", which describes one item. For many items the popup that tells where
// they can be found opens in its place.
namespace InventoryModals {

/// Returns false for an item that has no popup, such as a weapon. Without plates, nothing leads elsewhere, as is always
/// so in a battle.
bool ShowReward(const RewardEntry& reward, bool noButtons = false);
void ShowLoot(const CurrencyData& currency, int amount, bool noButtons = false);
/// Shows a picture with a title and a text.
void ShowGeneric(std::string picture, std::string title, std::string description);

/// Whether a gacha event that runs now takes this currency.
bool IsRedeemableForLoot(std::string_view currencyId);

}  // namespace InventoryModals
