#pragma once

#include "net/protocol/EventRecords.h"
#include "server/events/RunningEvents.h"

class Call;

// In an event of factions, the members score together. Points stay with the faction for which they were scored, also
// when their player leaves it.
namespace FactionEvents {

bool IsInFaction(Call& call);
/// Adds to the score of the asking player's faction.
void AddPoints(Call& call, const RunningEvent& running, int points);
/// All factions, the best first. The line of the asking player's faction has his id. A few members whom the server
/// plays reach `topPoints` together.
std::vector<EventStanding> ListStandings(Call& call, const RunningEvent& running, int topPoints);

}  // namespace FactionEvents
