#pragma once

class Call;
struct Deed;

/// The player's odd jobs, the rows of db_Missions.
namespace MissionBoard {

/// Adds the jobs to the reply.
void Tell(Call& call);
void Count(Call& call, const Deed& deed);

}  // namespace MissionBoard
