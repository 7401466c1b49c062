#pragma once

#include "net/protocol/EventRecords.h"
#include "server/events/RunningEvents.h"

class Call;

// In an event of factions, the members score together. Points stay with the faction for which they were scored, also
// when their player leaves it. A few members whom the server plays reach `topPoints` together.
namespace FactionEvents {

/// The asking player's faction. It is empty for somebody in none.
std::string FindFactionId(Call& call);
void AddPoints(Call& call, const RunningEvent& running, const std::string& factionId, int points);
/// A faction that has broken up keeps what its players have scored.
int GetScore(Call& call, const RunningEvent& running, const std::string& factionId, int topPoints);
/// All factions, the best first. The line of `factionId` has the asking player's id.
std::vector<EventStanding> ListStandings(Call& call, const RunningEvent& running, const std::string& factionId,
                                         int topPoints);

}  // namespace FactionEvents
