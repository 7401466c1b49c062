#pragma once

#include <string_view>

#include "engine/routines/Routine.h"

class LevelRun;
class PowerData;
class PZGame;
struct PowerShot;

/// The operations of powers, by the names that their rows give. Each is a rule that chooses cells and changes nothing,
/// and a routine that then works on those cells.
namespace DWPowerScripts {

/// Throws when the row names no operation, or has a parameter that its operation cannot read. An unknown condition is
/// only reported: the row hands over to its fallback.
void Check(const PowerData& row);

/// The row that fires in place of `row`: the first of its chain of fallbacks whose requirement is met, or the last.
const PowerData& GetTriggeredPowerData(const PZGame& game, const PowerData& row);
/// False for a power that would only set off power gems while there is none.
bool ShouldUse(const PZGame& game, const PowerData& row);
/// How many gems a list such as "Power_ClearArea:2,Power_ClearLine" makes.
int GetNumberOfDrops(std::string_view conversions);

/// Decides which row fires, and chooses its targets. The shot points at that row.
PowerShot Aim(LevelRun& run, const PowerData& row);
/// It runs on the board's clock while the board is held. What it sets off may outlast it.
Routine Act(LevelRun* run, PowerShot shot);

}  // namespace DWPowerScripts
