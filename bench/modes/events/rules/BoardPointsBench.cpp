/*
 * Measures how many moves a second the level rules manage with and without counting the points of
 * a live event. The same 50 seeds are played in both cases, so the games are alike and the
 * difference is the cost of the points.
 */
#include "Figure.h"
#include "battle/board/tables/LevelData.h"
#include "battle/level/rules/LevelRun.h"
#include "core/tables/ContentFolder.h"
#include "modes/events/rules/BoardPoints.h"
#include "modes/events/tables/RBEEventData.h"

namespace {

/// Plays a level with random moves, and asks at the end for its points in the event, if there is one. Gives the moves.
int PlayLevel(const LevelSetup& setup, const RBEEventData* event) {
    BoardRandom player(setup.seed);
    LevelRun run(setup);
    run.game.StartGame();
    run.game.RunToEnd();
    run.Begin();
    // The game must run to its end after every move, because only then does the phase tell whether
    // another turn is due.
    for (run.game.RunToEnd(); run.GetPhase() == LevelPhase::Turn; run.game.RunToEnd())
        run.game.PlayMove(player.Pick(run.game.GetPossibleMoves()));
    if (event) benchmark::DoNotOptimize(GetBoardPoints(*event, run, ""));
    return run.game.GetTurnCount();
}

double MeasureMoves(LevelSetup setup, const RBEEventData* event) {
    constexpr int levels = 50;
    int moves = 0;
    const double seconds = MeasureSeconds([&] {
        // The measured function may be repeated, so the count starts anew and belongs to one
        // repetition, as the seconds do. With 1,500 moves in 0.5 s the result is 3,000.
        moves = 0;
        for (setup.seed = 0; setup.seed < levels; ++setup.seed) moves += PlayLevel(setup, event);
    });
    return moves / seconds;
}

}  // namespace

FIGURES(EventPoints) {
    Tables::LoadAll(ContentFolder::Demo());
    BoardContent content;
    content.ReadTables();
    const LevelData& level = *LevelDataManager::Instance().GetData("Level1");
    // The setup points into the loaded tables, which therefore are unloaded only after both
    // measurements.
    const LevelSetup setup{
        .board = LevelBoardDef::LoadFromFile(ContentFolder::Demo().GetRoot() / level.LevelFile, content),
        .level = &level};
    const double plain = MeasureMoves(setup, nullptr);
    const double counted = MeasureMoves(setup, RBEEventDataManager::Instance().GetData("Event_Pancakes"));
    Tables::UnloadAll();
    Figure{"Level: points for a live event", counted, "moves/s", "without an event", plain, "at most 5 % fewer",
           counted >= 0.95 * plain}
        .Print();
}
