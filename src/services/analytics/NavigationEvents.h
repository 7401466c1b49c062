#pragma once

#include <string_view>

// The event "nav_actions", which says where the player came from and what he pressed. Every screen that opens is
// reported by itself.
namespace Analytics {

void TrackNavActions(std::string_view result, std::string_view productId = {});
void TrackPurchaseNavActions(std::string_view productId, std::string_view packageId, std::string_view offerId);
/// Between these two, every step is reported as coming from where the link was followed.
void TrackDeeplinkStart(std::string_view uri);
void TrackDeeplinkEnd();

}  // namespace Analytics
