#pragma once

// Every few levels bring a key for the home screen's level chest. After the last level, the stars of the tournament of
// champions bring them.
namespace LevelChest {

inline constexpr char tournamentStar[] = "TrophyStar";

/// The levels from one key to the next.
int GetLevelsPerKey();
/// The same for stars. A win brings two on average, so a key takes as many wins as before.
int GetStarsPerKey();

}  // namespace LevelChest
