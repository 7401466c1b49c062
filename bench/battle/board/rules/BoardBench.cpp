/*
 * Measures how many moves a second the rules of the board can play, beside a bare array of colours
 * that does the least such a game must do. `MeasureMovesPerSecond` plays random moves on a plain
 * board, in swap mode and on a board full of obstacles, and `MeasureWholeLevels` adds the power,
 * boosters and bonus stage. The bare array is the baseline for the first three figures, and the
 * obstacle board's result is the baseline for the last. Random choices start from fixed seeds, so
 * that rounds can be compared.
 */
#include <fmt/core.h>

#include "Figure.h"
#include "battle/board/rules/flow/PZGame.h"
#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/tables/PowerData.h"
#include "engine/base/Log.h"

namespace {

constexpr int width = 7;
constexpr int height = 9;
constexpr int colorCount = 5;
constexpr int movesPerRound = 2000;
/// Obstacles die out, so their board starts afresh as often as a level does. That is part of its figure.
constexpr int movesPerLevel = 25;

/// Nothing but colours in an array: find the groups, clear one, drop, refill.
class BareBoard {
public:
    // All cells start at 0, which means empty, so this draws a colour for every one.
    BareBoard() { Refill(); }

    // One move in four steps: number the groups, clear one, let the rest fall, fill the gaps. No
    // cell is empty between two calls.
    void PlayMove() {
        std::array<int, width * height> groupOf{};
        // Not initialised, because only the first `groupCount` entries are read.
        std::array<int, width * height> groups;
        int groupCount = 0;
        for (int cell = 0; cell < width * height; ++cell) {
            // A group's number is its first cell plus one, which leaves 0 for cells not yet
            // visited: a group found at cell 8 has number 9. Single cells are numbered too, but
            // not listed as a choice.
            if (groupOf[cell] == 0 && Mark(cell, cell + 1, groupOf) >= 2) groups[groupCount++] = cell + 1;
        }
        // Without a group of two, group 1 is cleared, which is the single cell 0. So the board
        // changes with each call and cannot get stuck.
        const int chosen = groupCount > 0 ? groups[random.GetRandomIndex(groupCount)] : 1;
        for (int cell = 0; cell < width * height; ++cell) {
            if (groupOf[cell] == chosen) colors[cell] = 0;
        }
        Drop();
        Refill();
    }

private:
    // Fills the group that holds `start` and gives its size. `reached` is the queue as well as the
    // list of found cells. A cell is numbered before it is queued, so it enters once and the array
    // cannot overflow.
    int Mark(int start, int group, std::array<int, width * height>& groupOf) const {
        std::array<int, width * height> reached;
        int count = 0;
        const auto reach = [&](int cell) {
            if (groupOf[cell] != 0 || colors[cell] != colors[start]) return;
            groupOf[cell] = group;
            reached[count++] = cell;
        };
        reach(start);
        for (int i = 0; i < count; ++i) {
            const int cell = reached[i];
            // The checks on columns keep a group from wrapping around the edge: cell 7 opens the
            // second row, and cell 6 to its left in the array ends the first.
            if (cell % width > 0) reach(cell - 1);
            if (cell % width < width - 1) reach(cell + 1);
            if (cell >= width) reach(cell - width);
            if (cell < width * (height - 1)) reach(cell + width);
        }
        return count;
    }

    // Walks each column from the bottom up, with `to` at the lowest cell not yet settled. If cell
    // 56 is empty and cell 49 above it has a colour, they swap and `to` moves up to 49. The order
    // of the colours is kept, and the empty cells gather at the top.
    void Drop() {
        for (int column = 0; column < width; ++column) {
            int to = (height - 1) * width + column;
            for (int from = to; from >= 0; from -= width) {
                if (colors[from] == 0) continue;
                std::swap(colors[from], colors[to]);
                to -= width;
            }
        }
    }

    void Refill() {
        for (int& color : colors) {
            if (color == 0) color = 1 + random.GetRandomIndex(colorCount);
        }
    }

    std::array<int, width * height> colors{};
    // The fixed seed gives every process the same boards.
    BoardRandom random{1};
};

// The board lives on between calls, so its first filling is not part of the time.
double MeasureBaseline() {
    BareBoard board;
    return 1 / MeasureSeconds([&] { board.PlayMove(); });
}

// The goal is out of reach, so that no game ends by winning: a million gems in 2000 moves would be
// 500 a move, on a board of 63 cells.
JsonObject MakePlainLevel() {
    return {{"gridWidth", width}, {"gridHeight", height},   {"hiddenRowCount", 0},
            {"topRow", 0},        {"maxMoves", -1},         {"useGoals", true},
            {"goalCount", 1},     {"goal0_gemType", "Red"}, {"goal0_gemCount", 1'000'000}};
}

JsonObject MakeObstacleLevel(const BoardContent& content) {
    JsonObject level = MakePlainLevel();
    const auto put = [&](std::string_view cellName, std::string_view key, std::string_view name) {
        // A misspelt name must stop the run, or the figure would stand for an easier board.
        if (!content.FindBlockTemplate(name) && !content.FindTileTemplate(name)) Throw("No template is named {}", name);
        const CellIndex cell = PZGameGridCell::ParseGridCellString(cellName);
        // Cells are numbered row by row: row 2 and column 3 give 2 * 7 + 3, so the key starts with
        // "gridcell17".
        level[fmt::format("gridcell{}{}", GetRow(cell) * width + GetColumn(cell), key)] = name;
    };
    const std::pair<const char*, const char*> obstacles[] = {
        {"A9", "Crate"},   {"G9", "Crate"},   {"D7", "Crate"},      {"B8", "Coconut"}, {"F8", "Vase_Red"},
        {"A6", "Mole"},    {"G6", "Mole"},    {"C9", "Oyster"},     {"E9", "Barrel"},  {"D9", "Jelly"},
        {"B3", "Balloon"}, {"F3", "Balloon"}, {"D1", "RubberDuck"}, {"G2", "MagicHat"}};
    for (const auto& [cell, kind] : obstacles) put(cell, "_objectprefab", fmt::format("Block_{}", kind));
    for (const char* cell : {"A2", "B5", "F5", "E2"}) put(cell, "_prefab", "GridCell_Bubble");
    for (const char* cell : {"B7", "F7"}) put(cell, "_prefab", "GridCell_Cage");
    put("C4", "_prefab", "GridCell_Rotator");
    return level;
}

/// Plays a random possible move to its end, which lists the next moves. False when the board is stuck.
bool PlayRandomMove(PZGame& game, BoardRandom& player) {
    if (game.GetPuzzleState() != PZGame::PuzzleState::Play) return false;
    if (game.PlayMove(player.Pick(game.GetPossibleMoves())) != PZGame::MoveResult::Played) Throw("A move was refused");
    game.RunToEnd();
    return true;
}

// `options` is a copy, because the loop below counts its seed up. The level is read once, outside
// the measured work, but setting up each game is inside it.
double MeasureMovesPerSecond(const JsonObject& keys, const BoardContent& content, PZGame::Options options,
                             int movesPerGame = movesPerRound) {
    const auto level = LevelBoardDef::Deserialize(WriteJson(keys), content);
    int moves = 0;
    const double seconds = MeasureSeconds([&] {
        // The work is called many times, so player, count and seeds start afresh in each call.
        // What `moves` holds after the last call then fits the time of a single one.
        BoardRandom player(1);
        moves = 0;
        // A game that gets stuck is followed by one with the next seed. The total is checked only
        // between games, so it can pass 2000, and the division uses the real count.
        for (options.seed = 0; moves < movesPerRound; ++options.seed) {
            PZGame game(level, options);
            game.StartGame();
            game.RunToEnd();
            for (int move = 0; move < movesPerGame && PlayRandomMove(game, player); ++move) ++moves;
        }
    });
    return moves / seconds;
}

/// Gives the moves that it played: the player fires his power when it is full, and uses a booster for every five moves.
int PlayWholeLevel(const LevelSetup& setup, BoardRandom& player) {
    static const Booster boosters[] = {
        {.script = "DestroyTile"}, {.script = "DestroyRow"}, {.script = "DestroyColumn"}, {.script = "Shuffle"}};
    LevelRun run(setup);
    run.game.StartGame();
    run.game.RunToEnd();
    run.Begin({.boosters = {{.script = "AddAreaClear"}}});
    for (run.game.RunToEnd(); run.GetPhase() == LevelPhase::Turn; run.game.RunToEnd()) {
        // After the power has fired, the board must run to its end before anything else is chosen,
        // which the loop's step does.
        if (run.power.CheckForPowerUsage()) continue;
        // One turn in six goes to a booster, which makes one for every five moves. If the booster
        // cannot be used, the turn becomes a move.
        if (player.GetRandomIndex(6) == 0 && run.boosters.UsePowerup(player.Pick(boosters))) {
            run.boosters.ChooseTarget(player.PickCell(run.game.GetBoard().GetColoredGems()));
            run.boosters.ChooseTarget(noCell);  // The cell may have been out of reach.
        } else {
            run.game.PlayMove(player.Pick(run.game.GetPossibleMoves()));
        }
    }
    run.bonusStage.Start();
    run.game.RunToEnd();
    return run.game.GetTurnCount();
}

/// The obstacle board with a move limit, and a goal that random play can meet.
double MeasureWholeLevels(const BoardContent& content) {
    JsonObject keys = MakeObstacleLevel(content);
    keys["maxMoves"] = movesPerLevel;
    keys["goal0_gemCount"] = 30;
    keys["allowDiagonalDropping"] = true;
    PowerData power;
    power.Populate({{"ChargeGemType", "Yellow"},
                    {"Cost", 14},
                    {"PowerScript", "DamageAreaTargeted"},
                    {"Param1", "1"},
                    {"Param3", "3x3"},
                    {"ObjectiveTarget", 70}});
    // The setup only points to `power`, which therefore has to outlive every run.
    LevelSetup setup{.board = LevelBoardDef::Deserialize(WriteJson(keys), content), .power = &power};
    int moves = 0;
    const double seconds = MeasureSeconds([&] {
        BoardRandom player(1);
        moves = 0;
        for (setup.seed = 0; moves < movesPerRound; ++setup.seed) moves += PlayWholeLevel(setup, player);
    });
    return moves / seconds;
}

// The goal is the higher of two bounds: with a baseline of 900,000 and a share of a third, 300,000
// outweighs a `least` of 200,000. The text says "a third" for any share above 0. `Figure` keeps
// only views, so `goal` must live until it has printed.
void Print(std::string_view name, double movesPerSecond, double baseline, double least, double leastShare = 0) {
    const std::string goal = fmt::format("at least {}{}", least, leastShare > 0 ? ", and a third of the baseline" : "");
    const bool isMet = movesPerSecond >= std::max(least, leastShare * baseline);
    Figure{name, movesPerSecond, "moves/s", "bare array of colours", baseline, goal, isMet}.Print();
}

}  // namespace

FIGURES(BoardMoves) {
    const BoardContent content;
    const double baseline = MeasureBaseline();
    Print("Board: gems and power gems", MeasureMovesPerSecond(MakePlainLevel(), content, {}), baseline, 200'000,
          1. / 3);
    Print("Board: swap mode with cascades",
          MeasureMovesPerSecond(MakePlainLevel(), content, {.gameMode = GameMode::Swap2ToMatch3}), baseline, 100'000);
    // New games every 25 moves keep obstacles on the board, where a long game would soon measure a
    // plain one.
    const double obstacles =
        MeasureMovesPerSecond(MakeObstacleLevel(content), content, {.allowDiagonalDropping = true}, movesPerLevel);
    Print("Board: 14 obstacles, tiles, rotator, diagonal falls", obstacles, baseline, 50'000);

    const double levels = MeasureWholeLevels(content);
    Figure{"Level: with powers, boosters and the bonus stage",
           levels,
           "moves/s",
           "the obstacle board",
           obstacles,
           "at least half the baseline",
           levels >= obstacles / 2}
        .Print();
}
