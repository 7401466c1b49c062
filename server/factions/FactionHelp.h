#pragma once

#include <string>

class Call;
struct HelpRecord;
struct StoredFaction;

/// How members help each other: whoever needs it asks, and each of the others can give him a heart, once. The last one
/// also puts an injured superstar back on his feet.
namespace FactionHelp {

/// A cast member cannot have anything healed, but likes to be asked. `end` is in Unix seconds.
void Ask(Call& call, StoredFaction& faction, const std::string& playerId, const std::string& wrestlerId, int64_t end);
/// It refuses with `HelpIsOver`.
void Give(Call& call, StoredFaction& faction, HelpRecord& request, const std::string& helperId);
/// Sends each member the requests as they are now.
void TellMembers(Call& call, const StoredFaction& faction);
/// Forgets the requests that have expired, and tells the members. Help counts for a week.
void RemoveExpired(Call& call, StoredFaction& faction);

}  // namespace FactionHelp
