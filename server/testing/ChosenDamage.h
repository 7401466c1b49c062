#pragma once

#include <map>
#include <string>
#include <string_view>

#include "server/http/HttpServer.h"

/// Spoils one value of what the server sends: of a table or level, of its messages, or a whole file. A
/// `DamageRequest` chooses it; without one, nothing changes.
namespace ChosenDamage {

OutgoingReply Apply(std::string_view path, OutgoingReply reply);
/// `payload` is the JSON of what a push carries.
std::string ApplyToPush(std::string payload);

}  // namespace ChosenDamage
