#pragma once

#include "battle/fight/rules/FightSetup.h"

class BoardRandom;
class WrestlerData;

/// Makes up fights that the computer plays against itself, to test the rules and to balance the cast.
namespace Sparring {

struct Options {
    int teamSize = 3;
    /// The user's side and the opponents'.
    std::array<int, 2> aiLevels = {3, 3};
    /// Each wrestler equips any of his moves, and not those that he comes with.
    bool hasRandomMoves = true;
};

/// Wrestlers of one rarity and level have the same talent: their moves are as high as a player's would be by then.
WrestlerPtr MakeWrestler(const WrestlerData& form, int level, int aiLevel);
/// The seed decides the rarity, the level and the teams, and is the fight's too. Nobody is in a team twice.
FightSetup MakeRandomSetup(std::shared_ptr<const LevelBoardDef> board, uint64_t seed, Options options = {});

}  // namespace Sparring
