#pragma once

#include "battle/board/rules/flow/MatchFinder.h"

struct Fight;

/// Finds the group that the computer taps. It looks ahead on a sketch of the board that holds only the colours: gems
/// fall there, but no new ones come, so it knows no more than a player does.
namespace TapSearch {

/// For the side whose turn it is, while the board accepts moves. At depth 0 it takes the best of a few groups that it
/// happens to notice, and at 1 the best of all. Each further level looks one tap further, whoever's that is.
PossibleMove FindTap(Fight& fight, int depth);

}  // namespace TapSearch
