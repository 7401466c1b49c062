#pragma once

#include <string>

#include "mail/rules/GRNotification.h"

class Call;

/// News that needs a few words and no letter, such as another league. Rewards go by `Mailbox`.
namespace Notifications {

/// The player is told on his next visit home. The notification gets its id and time here.
void Post(Call& call, const std::string& playerId, GRNotification notification);

}  // namespace Notifications
