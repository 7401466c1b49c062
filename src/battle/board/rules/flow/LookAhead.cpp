/*
 * Chooses moves by trying them out: Play makes each one on a copy of the game and lets the board
 * come to rest, and Rate turns what is left into a number. FindBestMove follows only the best
 * rated positions from one depth to the next. Each position carries the real game's move that led
 * to it, so the answer can be played there. The real game is only read.
 */
#include "battle/board/rules/flow/LookAhead.h"

#include <algorithm>

#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "battle/board/rules/flow/PZGame.h"

namespace {

// What things are worth. A piece or tile that a goal asks for sets the scale.
constexpr int goalPiece = 100;
constexpr int goalGem = 15;
constexpr int goalPowerGem = 300;
/// While power gems are asked for, a large group is the way to one.
constexpr int gemOfLargestGroup = 5;
constexpr int pointsPerUnit = 2;
constexpr int hitLeft = 45;
constexpr int rowToFall = 25;
/// Of a goal that counts up: its piece is on the board at least, where it can be hit.
constexpr int goalPieceInReach = 30;
constexpr int lineGem = 25;
constexpr int strongerGem = 45;
constexpr int win = 1'000'000;

int GetLargestGroup(const PZGame& game) {
    int largest = 0;
    for (const PossibleMove& move : game.GetPossibleMoves()) largest = std::max(largest, move.cells.GetCount());
    return largest;
}

int RateGoal(const PZGame& game, int index) {
    const DWGameBoard& board = game.GetBoard();
    const GoalInfo& goal = board.GetGoals()[index];
    const int remaining = std::max(board.GetRemainingCount(index), 0);
    // Integer division drops the odd point: 5 points left cost 2, and a single one costs nothing.
    if (goal.goalType == GoalType::ScorePoints) return -remaining / pointsPerUnit;
    if (goal.goalType == GoalType::ClearPieces && goal.gemType != GemType::Obstacle) return -remaining * goalGem;

    if (goal.goalType == GoalType::UsePowerPieces && remaining > 0) {
        return std::min(GetLargestGroup(game), maxGridSize) * gemOfLargestGroup - remaining * goalPowerGem;
    }

    CellSet inReach;
    if (goal.goalType == GoalType::ClearPieces) inReach = board.GetCellsOf(goal.obstacleType);
    if (goal.goalType == GoalType::ClearTiles) inReach = board.FindTiles(goal.tileName);
    // Only pieces that are still needed count as ready. With 3 wanted and 5 on the board the
    // rating is 3 * 30 - 3 * 100 = -210; after one is cleared it is 2 * 30 - 2 * 100 = -140, so
    // clearing gains 70 although fewer count as in reach.
    const int ready = goal.GetTargetCount() < 0 ? 0 : std::min(inReach.GetCount(), remaining);
    return ready * goalPieceInReach - remaining * goalPiece;
}

int RateObstacles(const DWGameBoard& board) {
    int rating = 0;
    for (const CellIndex cell : board.GetNonGems()) {
        const auto* obstacle = dynamic_cast<const PZGameBlockObstacle*>(board.GetBlock(cell));
        if (!obstacle) continue;
        // The last hit is free here: a counter of 3 costs 2 * 45 = 90, a counter of 1 costs
        // nothing.
        rating -= hitLeft * std::max(obstacle->counter - 1, 0);
        // On a board 9 rows high, row 2 costs 7 * 25 = 175 and row 8 still costs 25.
        if (obstacle->weaknesses.destroyWhenAtBottom)
            rating += rowToFall * (GetRow(cell) - board.GetLevel().gridHeight);
    }
    for (const CellIndex cell : board.GetTiledCells()) {
        rating -= hitLeft * std::max(board.GetTile(cell)->GetCounter() - 1, 0);
    }
    return rating;
}

struct Position {
    std::unique_ptr<PZGame> game;
    /// The move of the real game that leads here.
    PossibleMove firstMove;
    /// The positions on the way count too, each half as much as the next, so that sooner is better.
    int rating = 0;
};

Position Play(const PZGame& game, const PossibleMove& move, std::optional<uint64_t> guessSeed) {
    std::unique_ptr<PZGame> copy = game.CopyForLookAhead(guessSeed.value_or(0));
    // The state replaces the one that was seeded with 0, so the copy goes on drawing where the
    // real game stands.
    if (!guessSeed) copy->GetBoard().random = game.GetBoard().random;
    copy->PlayMove(move);
    copy->RunToEnd();
    const int rating = LookAhead::Rate(*copy);
    return {std::move(copy), move, rating};
}

// The sort is stable, so equally rated positions keep the order in which their moves were tried.
void KeepBest(std::vector<Position>& positions, size_t count) {
    std::ranges::stable_sort(positions, std::greater(), &Position::rating);
    positions.resize(std::min(positions.size(), count));
}

}  // namespace

int LookAhead::Rate(const PZGame& game) {
    const DWGameBoard& board = game.GetBoard();
    // Finished goals are asked for first, so a board that is stuck but has met them rates as won.
    if (board.AreAllGoalsCompleted()) return win;
    if (game.GetEnding() == PZGame::Ending::Stuck) return -win;
    int rating = RateObstacles(board);
    for (int index = 0; index < std::ssize(board.GetGoals()); ++index) rating += RateGoal(game, index);
    for (const CellIndex cell : board.GetPowerGems()) {
        rating += IsLineGem(board.GetBlock(cell)->GetGemType()) ? lineGem : strongerGem;
    }
    return rating;
}

// The result comes from best.front(), so the game must offer a move, and noticedMoves and width
// must be at least 1.
PossibleMove LookAhead::FindBestMove(const PZGame& game, Options options) {
    std::vector<PossibleMove> moves = game.GetPossibleMoves();
    // Decides which moves are overlooked and, with the stable sort, which of equals wins. The same
    // seed gives the same choice.
    BoardRandom(options.guessSeed.value_or(0)).Shuffle(moves);
    moves.resize(std::min<size_t>(moves.size(), options.noticedMoves));
    std::vector<Position> best;
    for (const PossibleMove& move : moves) best.push_back(Play(game, move, options.guessSeed));
    KeepBest(best, options.width);

    for (int depth = 1; depth < options.depth && best.front().game->GetEnding() != PZGame::Ending::Won; ++depth) {
        std::vector<Position> next;
        for (const Position& from : best) {
            if (from.game->GetPuzzleState() != PZGame::PuzzleState::Play) continue;
            for (const PossibleMove& move : from.game->GetPossibleMoves()) {
                Position& to = next.emplace_back(Play(*from.game, move, options.guessSeed));
                to.firstMove = from.firstMove;
                // Ratings of -200, -100 and -60 along a line add up to -100 - 100 = -200 at the
                // second move and -60 - 100 = -160 at the third.
                to.rating += from.rating / 2;
            }
        }
        // When no position can be played on, the best of the depth before stand.
        if (next.empty()) break;
        KeepBest(next, options.width);
        best = std::move(next);
    }
    return best.front().firstMove;
}

// Looks one move ahead, with the pieces that will really come. There must be at least one move.
PossibleMove LookAhead::FindWorstMove(const PZGame& game) {
    return std::ranges::min(game.GetPossibleMoves(), {},
                            [&](const PossibleMove& move) { return Play(game, move, std::nullopt).rating; });
}
