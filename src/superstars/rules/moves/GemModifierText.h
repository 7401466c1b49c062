#pragma once

#include <string>

class AbilityItem;
class PZGameBlock;

/// Fills in a description of the modifier that lies on a gem, including what it quotes from the script that a
/// countdown or a trap will run. `placedBy` is the move that put the modifier there; without one, the script is looked
/// up among those of moves and its values are those of the first level.
std::string DescribeGemModifier(const PZGameBlock& gem, std::string description, const AbilityItem* placedBy);
