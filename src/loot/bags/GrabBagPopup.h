#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"
#include "loot/rules/GrabBag.h"

class PricePlate;

/// What the popup is opened for. `Store` also opens bags whose token the player holds.
enum class GrabBagMode { Store, MissionReward, InfoView, CashContractBag, RewardedVideoBag };

// The ways to the popup "frontEnd_grabBag", which shows a bag, sells or opens it, and presents what comes out.
namespace GrabBagPopup {

/// Offers a bag for sale, with the stock that the server names. If it sells none, the player is told so.
void ShowOffer(const GrabBagData& bag);
/// Shows a bag whose token the player holds.
void ShowHeld(const GrabBag& bag);
/// Shows the bag of the running cash contract that is due now. The contract's own dialog follows it.
void ShowContractBag();
/// Shows the bag that this token opens. The placement's video pays the token.
void ShowRewardedVideo(std::string_view bagToken, std::string adPlacement);
/// Any other use. The text stands at the bottom. The bag of a mission has further parameters: the text
/// "grabbag_progress_description", the number of steps "grabbag_progress", whether it is complete
/// ("grabbag_reward_available"), and "grabbag_claim", a `Callback<GrabBagManager::Claimant>` that claims it.
void Show(const GrabBag& bag, GrabBagMode mode, std::string customDescription = {});
/// The `onClick` of a tile that shows a bag token: it tells what the bag can hold, with this text below. It is empty
/// for any other item.
Callback<Ref<SceneObject>> MakeInfoClick(const Component& tile, const RewardEntry& item,
                                         std::string customDescription = {});
/// What the bag costs; red if the player cannot pay it.
void ShowPrice(const GrabBagData& bag, PricePlate& plate);
/// How many are left of how many, such as "2/3".
std::string DescribeStock(const GrabBag& offer);

}  // namespace GrabBagPopup
