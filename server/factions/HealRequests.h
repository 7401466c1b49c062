#pragma once

#include <string>

class Call;
struct HealRequest;
struct StoredFaction;

/// How members help each other: whoever needs it asks, and each of the others can give him a heart, once. The last one
/// also puts an injured superstar back on his feet.
namespace HealRequests {

/// A cast member cannot have anything healed, but likes to be asked. `end` is in Unix seconds.
void Send(Call& call, StoredFaction& faction, const std::string& playerId, const std::string& wrestlerId, int64_t end);
/// Returns whether the help earns something: help for the same player does so only a few times in eight hours. It
/// refuses with `HelpIsOver`.
bool Accept(Call& call, StoredFaction& faction, HealRequest& request, const std::string& helperId);
/// Sends each member the requests as they are now.
void TellMembers(Call& call, const StoredFaction& faction);
/// Forgets the requests that have expired, and tells the members. Help counts for a week.
void RemoveExpired(Call& call, StoredFaction& faction);

}  // namespace HealRequests
