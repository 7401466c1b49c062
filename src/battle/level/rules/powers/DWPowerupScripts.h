#pragma once

#include <string_view>

#include "battle/board/rules/core/CellSet.h"
#include "engine/routines/Routine.h"

class LevelRun;
class PZGameBoard;
struct BoardTimes;
struct Booster;

/// The operations of boosters, by the names that their rows give.
namespace DWPowerupScripts {

struct Script {
    std::string_view name;
    /// It runs on the board's clock while the board is held.
    Routine (*act)(LevelRun* run, Booster booster, CellIndex target);
    /// One letter for each parameter that it reads: "i" a whole number, "f" any number.
    std::string_view params = "";
    /// What it reaches from a cell. Null for an operation that takes no target.
    CellSet (*getReach)(const PZGameBoard& board, CellIndex cell) = nullptr;
    /// How long it takes until the board changes. Null for at once.
    float BoardTimes::*leadTime = nullptr;
};

/// Returns null for an unknown name.
const Script* Find(std::string_view name);
/// Throws when the booster names no operation, or has a parameter that its operation cannot read.
void Check(const Booster& booster);

}  // namespace DWPowerupScripts
