#pragma once

#include <string_view>

#include "battle/board/rules/core/CellSet.h"

class PZGameBoard;
class TargetChooser;

/// The rules by which powers choose their cells. Each adds targets to the chooser's shot and leaves the board as it
/// is. When too few cells qualify, there are fewer targets. docs/content/moves.md says what their parameters mean.
namespace PowerTargets {

inline constexpr std::string_view bubbleTileName = "GridCell_Bubble";

CellSet FindRegularPotions(const PZGameBoard& board);
/// The cells below the pieces whose top left cells these are.
CellSet GetCellsUnder(const PZGameBoard& board, CellSet pieces);

void GetConvertGemsTargets(TargetChooser& chooser);
void GetConvertToColorClearTargets(TargetChooser& chooser);
void GetDropTargetGridCells(TargetChooser& chooser);
void GetGemsNextToTargets(TargetChooser& chooser);
void GetGatherGemsTargets(TargetChooser& chooser);
void GetScrambleTargets(TargetChooser& chooser);
void GetTriggerPowerGemsTargets(TargetChooser& chooser);
/// All gems of the type whose spawning the power changes.
void GetSpawnTargets(TargetChooser& chooser);
void GetScoreObjectiveTargets(TargetChooser& chooser);
void GetTurnPotionsIntoLovePotionsTargets(TargetChooser& chooser);
void GetGenerateBubblesTargets(TargetChooser& chooser);
void GetAddMovesTargets(TargetChooser& chooser);

// These do damage.

void GetDamageAreaTargets(TargetChooser& chooser);
void GetDamageXTargets(TargetChooser& chooser);
void GetDamageRowsTargets(TargetChooser& chooser);
void GetDamageColumnsTargets(TargetChooser& chooser);
void GetDamageRandomGemsTargets(TargetChooser& chooser);
void GetDamageRandomGemsUnderTargetTargets(TargetChooser& chooser);
void GetRandomGemsFromLinesTargets(TargetChooser& chooser);
/// What the goals ask for; failing that obstacles, and then gems.
void GetDamageObjectivesTargets(TargetChooser& chooser);
/// What brings the goals nearer; failing that gems without a partner, and then anything.
void GetPrioritizedGemsTargets(TargetChooser& chooser);

}  // namespace PowerTargets
