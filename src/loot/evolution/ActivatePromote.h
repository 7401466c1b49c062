#pragma once

#include <string_view>

#include "loot/rules/ActivatePromoteMode.h"

class WrestlerItem;

/// The ways to the popup that activates a superstar from shards or a poster, or promotes him. `wrestlerId` names the
/// form that is to be activated, or the one that the player owns now.
namespace ActivatePromote {

/// For a tap. After a success the popup leads on to the superstar's hub.
void Show(ActivatePromoteMode mode, std::string_view wrestlerId);
/// For an offer that comes by itself. It waits its turn, replaces one that still waits, and is dropped if it no longer
/// applies by then.
void CreateActivatePromoteNotice(ActivatePromoteMode mode, std::string_view wrestlerId);
/// Whoever is booked for a fight card or a feud cannot be promoted. Returns true if he is, and tells the player.
bool RefuseIfBooked(const WrestlerItem& wrestler);

}  // namespace ActivatePromote
