/*
 * Measures fights that the computer plays against itself: how many whole fights run in a second,
 * and how long its slowest decision takes. Both use the same 200 setups, made from seeds, and
 * stand beside plain moves on the same board. Whole fights are timed together by `MeasureSeconds`,
 * while single updates are timed by the thread's own clock.
 */
#include <ctime>

#include "Figure.h"
#include "battle/board/rules/flow/PZGame.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/FightStage.h"
#include "battle/fight/rules/sparring/Sparring.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"

namespace {

constexpr int fightCount = 200;
constexpr int bareMoveCount = 2000;
constexpr int highestAILevel = 5;

// Plays 2000 moves in one game. The board must come to rest before each move, since only then are
// the possible moves listed.
double MeasureBareMoves(const std::shared_ptr<const LevelBoardDef>& board) {
    return bareMoveCount / MeasureSeconds([&] {
               BoardRandom player(1);
               PZGame game(board, {});
               game.StartGame();
               for (int move = 0; move < bareMoveCount; ++move) {
                   game.RunToEnd();
                   game.PlayMove(player.Pick(game.GetPossibleMoves()));
               }
           });
}

// This clock stands still while the thread waits or another one runs, so a busy machine disturbs
// single updates less.
double GetThreadSeconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

/// The computer decides inside `Update`, so no decision takes longer than the longest of these.
double MeasureLongestUpdate(const FightSetup& setup) {
    /// It holds every decision back until the next update, so that each update makes one at most.
    struct Stage : FightStage {
        void ShowComputerTap(const ComputerTapRecord&, Completion done) override { owed = done; }
        void ShowMove(const MoveRecord&, Completion done) override { owed = done; }
        Completion owed;
    } stage;
    FightDirector fight(setup);
    fight.Start(&stage);
    double longest = 0;
    while (!fight.IsOver()) {
        // Falls and the owed completion are dealt with before the clock starts, so that the time
        // holds the update alone.
        fight.GetGame().RunToEnd();
        stage.owed.Done();
        const double start = GetThreadSeconds();
        fight.Update();
        longest = std::max(longest, GetThreadSeconds() - start);
    }
    return longest;
}

}  // namespace

FIGURES(Fights) {
    Tables::LoadAll(ContentFolder::Demo());
    BoardContent content;
    content.ReadTables();
    const std::shared_ptr<const LevelBoardDef> board = FightSetup::LoadBoard(content);
    std::vector<FightSetup> setups;
    for (int seed = 0; seed < fightCount; ++seed)
        setups.push_back(Sparring::MakeRandomSetup(board, seed, {3, {highestAILevel, highestAILevel}}));

    const double bareMoves = MeasureBareMoves(board);
    // One call plays all the fights: 0.4 s for 200 of them is 500 a second.
    const double fights = fightCount / MeasureSeconds([&] {
                              for (const FightSetup& setup : setups) PlayByComputer(setup);
                          });
    Figure{"Fight: whole 3 v 3 at the highest AI level",
           fights,
           "fights/s",
           "bare board's moves/s",
           bareMoves,
           "at least 500",
           fights >= 500}
        .Print();

    // The better of two runs, so that a slip of the machine does not count.
    double longest = 0;
    // The minimum is taken for each fight, then the maximum over all: runs of 1.2 ms and 5 ms
    // count as 1.2 ms.
    for (const FightSetup& setup : setups)
        longest = std::max(longest, std::min(MeasureLongestUpdate(setup), MeasureLongestUpdate(setup)));
    // The baseline turns moves a second into milliseconds a move: 200,000 a second are 0.005 ms
    // each.
    Figure{"Fight: the computer's longest decision",
           longest * 1e3,
           "ms",
           "one move of the bare board",
           1e3 / bareMoves,
           "under 2",
           longest < 2e-3}
        .Print();
    // The setups are let go while the tables are still loaded.
    setups.clear();
    Tables::UnloadAll();
}
