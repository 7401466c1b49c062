#pragma once

#include "engine/routines/Routine.h"

class LevelRun;
struct PowerShot;

/// What powers do to the cells that their rule has chosen. All run on the board's clock while the board is held.
namespace PowerOperations {

/// A colour clear that it makes is of a random colour of the level.
Routine ConvertGems(LevelRun* run, PowerShot shot);
/// A colour clear that it makes is of the colour of the gem that it replaces.
Routine ConvertGemsOrColorClear(LevelRun* run, PowerShot shot);
/// Each gem becomes the colour clear of its colour, and goes off.
Routine ConvertToColorClear(LevelRun* run, PowerShot shot);

/// Hits each target once. When the row has a direction, the hits sweep along the targets' rows or columns.
Routine Damage(LevelRun* run, PowerShot shot);
/// The same with more hits for the obstacles that the second parameter names.
Routine DamageHarder(LevelRun* run, PowerShot shot);

Routine AddMoves(LevelRun* run, PowerShot shot);
Routine PreventSpawn(LevelRun* run, PowerShot shot);
Routine IncreaseSpawnRate(LevelRun* run, PowerShot shot);
Routine MultiplyScore(LevelRun* run, PowerShot shot);
/// Counts pieces for the goals without destroying any.
Routine ScoreObjective(LevelRun* run, PowerShot shot);
Routine GenerateBubbles(LevelRun* run, PowerShot shot);
Routine GatherGems(LevelRun* run, PowerShot shot);
Routine Scramble(LevelRun* run, PowerShot shot);
Routine TurnPotionsIntoLovePotions(LevelRun* run, PowerShot shot);

}  // namespace PowerOperations
