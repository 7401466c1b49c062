#pragma once

#include "core/util/NamedEnum.h"

// Where a battle stands. A level goes from `Init` to `GameOver`; the states from `Intro` on belong to a fight, in which
// P1 is the user's side and P2 the opponents'.
// clang-format off
NAMED_ENUM(GameState,
           None, Init, LoadingLevel, WaitForLevelLoad, Waiting, PrePuzzleUI, Tutorial, PreGamePowerups,
           Turn, PlayingMove, UsingPowerup, AbilityUserInput, UsingPower, Idle,
           Won_Wait, Won, BonusStage, Lost, GameOver,
           Intro, WrestlerEntrance, WaitForIntro,
           P1Cooldown, P1TurnBanner, P1TurnStart, P1RandomColorGems, P1CountdownGems, P1AI, P1Turn, P1PlayingMove,
           P1Ability, P1AbilityUserInput,
           P2Cooldown, P2TurnBanner, P2TurnStart, P2RandomColorGems, P2CountdownGems, P2AI, P2Turn, P2PlayingMove,
           P2Ability, P2AbilityUserInput,
           P1Defeated, P2Defeated, P1Victory, P2Victory,
           P1WaveDefeated, WaveTransitionStart, WaveTransition, PreWaveEvent, PostWaveP1DefeatedEvent,
           PostWaveP2DefeatedEvent);
// clang-format on

NAMED_ENUM(GameEndType, none, win, lose, quit, restart);

/// What has ended a battle.
NAMED_ENUM(OutcomeTrigger, none, finisher, ability, match, quit, debug_menu);
