#pragma once

#include "battle/board/rules/flow/PZGame.h"
#include "battle/fight/rules/combat/FightState.h"
#include "battle/fight/rules/parts/FightCues.h"
#include "battle/fight/rules/parts/FightHealth.h"
#include "battle/fight/rules/parts/FightHolds.h"
#include "battle/fight/rules/parts/FightMeters.h"
#include "battle/fight/rules/parts/FightTargets.h"
#include "battle/fight/rules/parts/PinMeter.h"

class AIvsAILog;
class FightBuffs;
struct FightSetup;

/// All that a fight consists of, as its turns, the scripts of its moves and the computer work on it. Whoever changes
/// something through a part need not tell the stage: the part does. Status effects are changed on the combatant, and
/// are told by the turn. Random numbers come from `GetRandom` only.
struct Fight {
    const std::unique_ptr<FightBuffs> buffs;
    FightState state;
    FightCues cues;
    PZGame game;
    PinMeter pinMeter;
    FightHealth health{*this};
    FightTargets targets{*this};
    FightMeters meters{*this};
    FightHolds holds{*this};
    /// Null unless the set-up has asked for it.
    std::unique_ptr<AIvsAILog> log;

    /// It stands at the first wave, with an empty board. The hooks outlive it; without them the board runs alone.
    Fight(const FightSetup& setup, BattleHooks* hooks);
    ~Fight();

    PlayerState& GetActive(PlayerType side) const { return state.teams.Get(side).GetActive(); }
    BoardRandom& GetRandom() { return game.GetBoard().random; }
    /// At most one is pending.
    void GrantExtraTurn();
    /// Lets the buffs, the colours that drop and the costs of moves follow the two who are in the ring now.
    void UpdateFightBoost(bool isFirstFill = false);
};
