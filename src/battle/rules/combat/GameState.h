#pragma once

#include "core/util/NamedEnum.h"

// Where a battle stands. A level goes from `Init` to `GameOver`; the states from `Intro` on belong to a fight, in which
// P1 is the user's side and P2 the opponents'.
// clang-format off
NAMED_ENUM(GameState,
           None, Init, LoadingLevel, WaitForLevelLoad, StartGame, Waiting, PrePuzzleUI, Tutorial, PreGamePowerups,
           Turn, PlayingMove, UsingPowerup, AbilityUserInput, UsingPower, Idle,
           Won_Wait, Won, BonusStage_Init, BonusStage, Lost, GameOver,
           Intro, P1Cooldown, P1TurnBanner, P1Turn, P2Cooldown, P2TurnBanner, P2Turn, P1Defeated, P2Defeated);
// clang-format on

NAMED_ENUM(GameEndType, none, win, lose, quit, restart);

/// What has ended a battle.
NAMED_ENUM(OutcomeTrigger, none, finisher, ability, match, quit, debug_menu);
