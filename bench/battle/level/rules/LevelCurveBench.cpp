// How hard the game's levels are for a casual player, and what each wrestler's power is worth to him.
// docs/levels.md says how move limits, star scores and the costs of powers follow from these tables.

#include <fmt/core.h>

#include <algorithm>
#include <numeric>

#include "Figure.h"
#include "battle/board/rules/flow/LookAhead.h"
#include "battle/board/tables/LevelSequenceData.h"
#include "battle/level/rules/BuyMoveBonusEntry.h"
#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/tables/PowerData.h"
#include "core/tables/ContentFolder.h"
#include "loot/rules/RewardEntry.h"

namespace {

// The seeds run from 0 to 79 for each level, so one game weighs 1.25 percent.
constexpr int gamesPerLevel = 80;
constexpr int gamesPerPowerAndLevel = 4;
constexpr int noticedMoves = 6;
/// A lost game goes on for so long, to learn how many moves it would have needed.
constexpr int overtime = 30;

// `moves` covers lost games too, with their overtime, while `PrintLevel` reads `score` and
// `shards` only from games that are won.
struct Result {
    bool isWon = false;
    int moves = 0;
    int score = 0;
    int powerUses = 0;
    int shards = 0;
};

// Adds up amounts, not drops: a single drop of three shards counts as three.
int CountShards(const LevelRun& run) {
    int shards = 0;
    for (const int index : run.GetCollectedSpawnsEarned(true)) {
        if (run.drops.IsCharacterShard(index)) shards += run.drops.GetReward(index)->Amount;
    }
    return shards;
}

/// He notices a few moves, takes the one that looks best, and fires his power as soon as it is full.
Result PlayCasually(LevelSetup setup) {
    // Has to come before the setup is moved into the run. The guesses draw from a generator of
    // their own, so they take no numbers from the board's.
    BoardRandom guesses(setup.seed);
    LevelRun run(std::move(setup));
    run.game.StartGame();
    run.game.RunToEnd();
    run.Begin();
    while (true) {
        run.game.RunToEnd();
        // Only the first time out of moves is continued. When the overtime is used up as well, the
        // next branch ends the loop.
        if (run.GetPhase() == LevelPhase::OutOfMoves && run.GetContinues() == 0) {
            run.ContinueGame(overtime, {});
        } else if (run.GetPhase() != LevelPhase::Turn) {
            break;
        } else if (!run.power.CheckForPowerUsage()) {
            // A fresh seed for each turn, so that he does not guess the same way every time.
            const LookAhead::Options options{.guessSeed = guesses.GetRandomIndex(1 << 30),
                                             .noticedMoves = noticedMoves};
            run.game.PlayMove(LookAhead::FindBestMove(run.game, options));
        }
    }
    // A goal reached in overtime is still a loss, but its moves count: with a limit of 25 and the
    // goal met at move 31, the result is 31 moves and no win.
    const bool isWon = run.turns.IsWon() && run.GetContinues() == 0;
    if (isWon) run.bonusStage.Start();
    // The bonus stage must run to its end before the score and the shards are read.
    run.game.RunToEnd();
    // The order must follow the fields of `Result`: four of them are plain integers, so the
    // compiler would not notice a swap.
    return {isWon, run.game.GetTurnCount(), run.game.GetBoard().GetScore(), run.power.powerUseCount, CountShards(run)};
}

// Sorts its own copy and rounds the place down: for 80 values and 90 percent, 79 * 90 / 100 gives
// index 71, the 72nd smallest. An empty list gives 0, as for the scores of a level that nobody
// wins.
int GetPercentile(std::vector<int> values, int percent) {
    std::ranges::sort(values);
    return values.empty() ? 0 : values[(values.size() - 1) * percent / 100];
}

/// Gives the percent of games that he wins.
int PrintLevel(LevelSetup setup) {
    std::vector<int> moves, scores;
    double shards = 0;
    for (setup.seed = 0; setup.seed < gamesPerLevel; ++setup.seed) {
        const Result result = PlayCasually(setup);
        // Lost games are included. Without them, the percentiles would show only the lucky games
        // and make the level look shorter than it is.
        moves.push_back(result.moves);
        if (!result.isWon) continue;
        scores.push_back(result.score);
        shards += result.shards;
    }
    // Only wins add a score, so the number of scores is the number of wins. The division rounds
    // down: 73 of 80 is 91 percent.
    const int wins = static_cast<int>(scores.size()) * 100 / gamesPerLevel;
    fmt::print("{:<8} limit {:>2} wins {:>3}%  moves needed (50 60 70 80 90 98%)", setup.level->ID,
               setup.board->maxMoves, wins);
    for (const int percent : {50, 60, 70, 80, 90, 98}) fmt::print(" {:>2}", GetPercentile(moves, percent));
    fmt::print("  score (0 25 60%)");
    for (const int percent : {0, 25, 60}) fmt::print(" {:>5}", GetPercentile(scores, percent));
    fmt::print("  shards a win {:.1f}\n", shards / static_cast<double>(scores.size()));
    return wins;
}

/// Counts only the levels that have the power's colour, beside the same games without a power.
void PrintPower(const PowerData& power, const std::vector<LevelSetup>& levels, const std::vector<int>& powerlessMoves) {
    int games = 0, uses = 0, moves = 0, otherMoves = 0;
    for (size_t index = 0; index < levels.size(); ++index) {
        LevelSetup setup = levels[index];
        // Such a power could never charge here. The skipped level is also left out of
        // `otherMoves`, so both sums cover the same games.
        if (std::ranges::count(setup.board->GetUsedColorGemTypes(), power.ChargeGemType) == 0) continue;
        setup.power = &power;
        for (setup.seed = 0; setup.seed < gamesPerPowerAndLevel; ++setup.seed, ++games) {
            const Result result = PlayCasually(setup);
            uses += result.powerUses;
            // Moves that the power itself hands out are no effort of the player: two uses with a
            // `Param1` of "3" take 6 off. `Param1` is read as a number only for this script.
            moves += result.moves - (power.PowerScript == "AddMoves" ? result.powerUses * std::stoi(power.Param1) : 0);
        }
        // Added once for each level, because the entry is already the sum over all its seeds.
        otherMoves += powerlessMoves[index];
    }
    // 180 moves with the power against 200 without it give 100 - 100 * 180 / 200, a saving of 10
    // percent.
    fmt::print("{:<16} cost {:>2}  fires {:.1f} times a level  saves {:>2}% of the moves\n", power.ID, power.Cost,
               1. * uses / games, 100 - 100 * moves / otherMoves);
}

void PrintPowers(const std::vector<LevelSetup>& levels) {
    std::vector<int> powerlessMoves;
    // Each setup is a copy, so `levels` keeps its power. The sums stay in the order of `levels`,
    // which `PrintPower` relies on when it looks them up by index.
    for (LevelSetup setup : levels) {
        setup.power = nullptr;
        // The reference holds only until the vector grows, which happens no sooner than the next
        // pass.
        int& moves = powerlessMoves.emplace_back();
        // The same seeds as in `PrintPower`, so that games with and without a power start alike.
        for (setup.seed = 0; setup.seed < gamesPerPowerAndLevel; ++setup.seed) moves += PlayCasually(setup).moves;
    }
    for (const PowerData* power : PowerDataManager::Instance().GetDatabase()) {
        if (!power->ID.ends_with("_Else")) PrintPower(*power, levels, powerlessMoves);
    }
}

}  // namespace

FIGURES(LevelCurve) {
    Tables::LoadAll(ContentFolder::Demo());
    BoardContent content;
    // The tables must be loaded first, since this reads from them.
    content.ReadTables();
    const auto setUp = [&](const LevelData* level) {
        return LevelSetup{
            .board = LevelBoardDef::LoadFromFile(ContentFolder::Demo().GetRoot() / level->LevelFile, content),
            .level = level,
            .power = PowerDataManager::Instance().GetData("Power_comet")};
    };
    std::vector<LevelSetup> levels;
    std::vector<int> wins;
    for (const LevelData* level : LevelDataManager::Instance().GetDatabase()) {
        levels.push_back(setUp(level));
        // The wins keep the order of the database, from which the first and last ten are taken
        // below.
        wins.push_back(PrintLevel(levels.back()));
    }
    for (const LevelData* round : LevelSequenceDataManager::Instance().GetDatabase()) {
        // These levels are printed only. They enter neither the figure nor the comparison of
        // powers.
        if (round->LevelFile.starts_with("levels/champions-")) PrintLevel(setUp(round));
    }
    // Has to run before the tables are unloaded, because it goes through the database of powers.
    PrintPowers(levels);
    Tables::UnloadAll();

    constexpr int sample = 10;
    // Needs at least ten levels. With fewer than twenty, the first and last ten would share some.
    const double first = std::accumulate(wins.begin(), wins.begin() + sample, 0.) / sample;
    const double last = std::accumulate(wins.end() - sample, wins.end(), 0.) / sample;
    // The end has a bound on both sides: last levels that are won too often miss the goal just
    // like those that are too hard.
    const bool isMet = first >= 90 && last >= 50 && last <= 75;
    Figure{"Levels: casual wins in the last ten", last, "%", "first ten", first, "50 to 75, after 90 at first", isMet}
        .Print();
}
