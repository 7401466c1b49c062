/*
 * Measures the processor time of a frame of the board's view, first while moves are played without
 * a pause and then at rest. It builds the real board template in a `World`, gives it a game with a
 * fixed seed, and runs whole frames whose last step reads the batches of the canvases instead of
 * drawing them. Both measurements share one view and one game, so their order matters.
 */
#include "Figure.h"
#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/view/BoardView.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/app/Frame.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasBatch.h"
#include "engine/scene/World.h"

namespace {

/// Enough for several moves, so that every round of the measurement has bursts and falls.
constexpr int framesInARound = 120;

}  // namespace

FIGURES(BoardInMotion) {
    BoardContent content;
    World world;
    Tables::LoadAll(ContentFolder::Demo());
    content.ReadTables();
    const auto level = LevelBoardDef::Deserialize(
        R"({"gridWidth": 9, "gridHeight": 9, "hiddenRowCount": 0, "topRow": 0, "maxMoves": -1})", content);
    const JsonDocument screen =
        JsonDocument::Parse(R"({"canvas": 0, "children": [{"use": "ui/shared-sprites"}, {"use": "board/board"}]})");
    const Ref<BoardView> view = Templates::Build(screen.GetRoot())->GetComponentInChildren<BoardView>();
    view->Show(std::make_shared<PZGame>(level, PZGame::Options{.seed = 1}));
    PZGame& game = view->GetGame();
    // Looked up once, so that the search is not part of a frame's time.
    const std::vector<Ref<Canvas>> canvases = FindAll<Canvas>();

    // Whole frames up to the point where the graphics driver takes over.
    const auto measureFrame = [&](bool playsMoves) {
        const auto runRound = [&] {
            for (int frame = 0; frame < framesInARound; ++frame) {
                if (playsMoves && game.GetPuzzleState() == PZGame::PuzzleState::Play) {
                    // The move with the most cells sets the most in motion; among equals, the
                    // first is taken.
                    game.PlayMove(std::ranges::max(game.GetPossibleMoves(), {},
                                                   [](const PossibleMove& move) { return move.cells.GetCount(); }));
                }
                RunFrame(frameTime, [&] {
                    for (const Ref<Canvas> canvas : canvases)
                        benchmark::DoNotOptimize(canvas->GetBatch().GetQuadCount());
                });
            }
        };
        // From seconds a round to milliseconds a frame: 0.06 s for 120 frames is 0.5 ms.
        return MeasureSeconds(runRound) * 1000 / framesInARound;
    };
    const double moving = measureFrame(true);
    // A finished game takes no more moves, and its idle frames would make the figure look better
    // than it is.
    if (game.GetEnding() != PZGame::Ending::Open || game.GetTurnCount() < 1) Throw("The board was not in motion");
    Figure{"frame of a 9 x 9 board, played without a pause",
           moving,
           "ms",
           "at rest",
           measureFrame(false),
           "under 1 ms",
           moving < 1}
        .Print();
    Tables::UnloadAll();
}
