#pragma once

#include <string_view>

class CurrencyData;

// Each of these queues the offer to activate or promote a superstar if the player now holds what that takes, and
// tells whether it did.
namespace ActivationOffers {

/// A superstar whose poster the player has comes from that poster, and is not offered for shards.
bool CheckForVornActivatePromote(const CurrencyData& shard);
bool CheckForVornActivateFromPoster(std::string_view wrestlerId);

}  // namespace ActivationOffers
