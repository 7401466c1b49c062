#pragma once

#include <memory>
#include <vector>

class CastMember;
class WrestlerItem;
struct PVPTournamentEntry;
struct TalentLimits;

/// How the server's own players do in a tournament. Everything follows from the table and the clock, so they are the
/// same for all who meet them.
namespace TournamentRivals {

/// The rank points that matches between themselves have brought until then. Everybody begins close together; the good
/// ones pull away in the course of the tournament.
int GetPoints(const CastMember& rival, const PVPTournamentEntry& tournament, int64_t time);
/// A team as strong as the league's row says for that many points, or as `limits` allows: five wrestlers, or fewer of a
/// weak one. The wrestlers stay the same for the whole tournament, and get better with the points.
std::vector<std::shared_ptr<WrestlerItem>> BuildTeam(const CastMember& rival, const PVPTournamentEntry& tournament,
                                                     int points, TalentLimits limits);

}  // namespace TournamentRivals
