#pragma once

#include <string>

#include "battle/GameStateData.h"

/// Opens the popup that stands before every level. It is refused while a battle is running.
void OpenPreBattle(PuzzleMode mode, const std::string& levelId, bool isTryingAgain);
