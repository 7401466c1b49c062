#pragma once

#include "loot/rules/GrabBag.h"

enum class GrabBagMode { Store, MissionReward, InfoView, CashContractBag, RewardedVideoBag };

// The ways to the popup "frontEnd_grabBag", which shows a bag, sells or opens it, and presents what comes out.
namespace GrabBagPopup {

/// Offers a bag for sale.
void ShowOffer(const GrabBagData& bag);
/// Shows a bag whose token the player holds.
void ShowHeld(const GrabBag& bag);
/// Any other use. The text stands at the bottom.
void Show(const GrabBag& bag, GrabBagMode mode, std::string customDescription = {});

}  // namespace GrabBagPopup
