#pragma once

#include "engine/routines/Routine.h"

// While a new player goes through the six blocks of the first-time flow, the server holds the real profile and the
// client rewrites its local copy to match the blocks completed so far. None of these changes is reported to the
// analytics.
namespace FirstTimeBootstrap {

/// The connect screen's hand-over waits for this: it recruits the superstars whose posters the player holds.
Routine AddDefaultCharacters();

/// Sets amounts, rank XP and campaign progress to what they are after the completed blocks.
void InitializePlayerDataWhile_FTUE_V2();
void AddPlayerRankRewards(int level);
/// Lends the tutorial superstars that the completed blocks call for.
void AddDefaultWrestlers_V2();
void TutorialEquipConsumable();

// Each of these starts or resumes one block: it stages the block's battle, or returns to the front end.
void FTUEV2_Start_Fight1();
void FTUEV2_Start_Fight2();
void FTUEV2_Start_Fight3();
void FTUEV2_Start_Fight4();
void FTUEV2_Start_Meta1();
void FTUEV2_Start_Meta2();
void FTUEV2_Start_Meta3();
void FTUEV2_Start_Meta4();
/// Has the server reset the player, then goes to the front end.
void StartSkipAllTutorial_V2();

}  // namespace FirstTimeBootstrap
