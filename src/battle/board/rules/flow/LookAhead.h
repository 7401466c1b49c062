#pragma once

#include <cstdint>
#include <optional>

#include "battle/board/rules/flow/MatchFinder.h"

class PZGame;

/// Finds good moves by playing them on copies of a game. The robot of the plays and the self-play that balances the
/// levels use it.
namespace LookAhead {

struct Options {
    /// How many moves it plays in a row, and how many of the best positions it follows after each.
    int depth = 1;
    int width = 1;
    /// With a seed it guesses which pieces will come, as a player must. Without one it knows.
    std::optional<uint64_t> guessSeed;
    /// It overlooks all but so many of the moves that the game offers now, as a player does.
    int noticedMoves = cellIndexCount;
};

/// Without a power or a booster, this wins the easy levels of the game always and the others 49 times in 50.
inline constexpr Options toWin{.depth = 4, .width = 6};

/// How near the level's goals are: higher is better, and only differences mean something.
int Rate(const PZGame& game);
/// The game must accept moves.
PossibleMove FindBestMove(const PZGame& game, Options options);
PossibleMove FindWorstMove(const PZGame& game);

}  // namespace LookAhead
