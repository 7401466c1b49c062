#pragma once

#include <string>

#include "engine/base/Completion.h"

/// The calls to the server that a battle makes outside the start and the end of a level.
class BattleServerController {
public:
    /// Blocks input until the server has spent one. A refusal is told to the player, and `spent` fails. During the
    /// first-time flow it is free.
    static void UseConsumable(std::string consumableId, Completion spent);
};
