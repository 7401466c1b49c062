#pragma once

#include "battle/board/rules/battle/DWGameBlock.h"
#include "battle/board/rules/core/GemMatch.h"
#include "engine/routines/Routine.h"

class BoardRandom;

/// How power gems are born from large matches, what several of them make together, and where that reaches. The clears
/// themselves are in `PowerClears`.
namespace PowerGems {

/// What a match of that many plain gems leaves: `None`, `Power_ClearLine` for either line gem, the area gem or the
/// colour's clear.
GemType GetBornGemType(GemType color, int matchCount);
GemType ChooseLineGem(BoardRandom& random);
/// Gives the match's power gem to its tapped cell, if it earns one.
void GiveBirth(PZGame& game, GemMatch& match, CellSet allMatched);
/// Puts the gem in place of the cell's piece, unless that cannot be destroyed.
PZGameBlock* SpawnPowerGem(PZGame& game, GemType gemType, CellIndex cell);
PZGameBlock* SpawnRainbowGem(PZGame& game, CellIndex cell);
/// `noCell` when none of them will do. Neither cell of the last move is chosen.
CellIndex ChooseRandomGridCellForPowerGem(PZGame& game, CellSet candidates);
CellIndex ChooseRandomGridCellForRainbowGem(PZGame& game, CellSet candidates);

/// The gem that leads a match of power gems; null for a match without one.
DWGameBlock* GetDominantGem(const PZGame& game, const GemMatch& match);
/// What the power gems of a match make together. The last colour clear decides the colour.
DWGameBlock::Combination GetPowerEffectType(const PZGame& game, const GemMatch& match);
/// The cells that `power` reaches from `cell`.
CellSet GetPowerGemTargets(const PZGame& game, DWGameBlock::Combination power, CellIndex cell);
/// Hands the power of all gems of the match to the one that leads it.
void SetupPowerEffectTypes(PZGame& game, const GemMatch& match);
/// The gems of a tapped match fly to the finger and go off there as one.
Routine Merge(PZGame* game, GemMatch* match);

/// Counts a gem as destroyed and makes another of it. False when its cell forbids that.
bool ConvertGem(PZGameBlock& block, GemType gemType, DestroyType destroyType);

}  // namespace PowerGems
