#pragma once

#include <string>

#include "battle/fight/MatchKind.h"

class FightState;
struct EndMatchRequest;

/// The calls to the server that a battle makes besides the start and the end of a level. All block input until the
/// server has answered.
class BattleServerController {
public:
    /// A refusal is told to the player, and `spent` fails. During the first-time flow it is free.
    static void UseConsumable(std::string consumableId, Completion spent);

    // BattleServerController.Fight.cpp. They take the quest and the mode from the pending battle.
    /// Asks the server to start the fight, and then fades to its scene. `accepted` fails once the player has read of a
    /// refusal.
    static void StartMatch(Completion accepted);
    /// Starts a fight of the first-time flow, of which the server does not hear.
    static void StartTutorialMatch();
    /// Pays for the revival of the user's wrestler. `paid` fails once the player has read of a refusal.
    static void PayForResurrection(const FightState& fight, Completion paid);
    /// Opens the result screen and reports the fight. One of the first-time flow is rewarded without a report.
    static void OnMatchOver(const FightState& fight, GRBattleResult result);
    static EndMatchRequest MakeReport(const FightState& fight, GRBattleResult result);
};
