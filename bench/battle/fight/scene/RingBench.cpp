/*
 * Measures what the ring and a whole fight cost in a frame: drawing time in the low tier, time and
 * allocations without drawing, and the number of draw calls. Frames run either unseen, which only
 * updates the world, or drawn, which also paints the window and waits for the result. Each
 * measurement builds its own `World`, lets it settle for some frames, and only then begins to
 * measure. The fight is first measured while it waits for a tap, since it cannot be brought back
 * to that state once the computer plays.
 */
#include <algorithm>
#include <ctime>

#include "Figure.h"
#include "battle/fight/hud/FightSample.h"
#include "battle/fight/hud/FightShow.h"
#include "battle/fight/hud/moves/MoveTray.h"
#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "core/language/Language.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/app/Frame.h"
#include "engine/graphics/Gl.h"
#include "engine/graphics/GlContext.h"
#include "engine/graphics/Mesh.h"
#include "engine/rendering/ScenePainter.h"
#include "engine/scene/World.h"
#include "engine/templates/Calls.h"
#include "engine/templates/Templates.h"
#include "profile/SamplePlayer.h"
#include "resources/quality/QelLODManager.h"

namespace {

constexpr int framesPerSecond = 60;

void RunUnseen() {
    RunFrame(1.0 / framesPerSecond);
}

void RunDrawn() {
    RunFrame(1.0 / framesPerSecond, [] {
        WorldService<ScenePainter>().PaintWindow();
        // OpenGL may put drawing off. Without this wait, part of a frame's work would fall outside
        // its measurement.
        glFinish();
    });
}

void Repeat(int frames, const std::function<void()>& frame) {
    for (int i = 0; i < frames; ++i) frame();
}

/// Processor time of all threads, because a software renderer draws on several.
double MeasureFrameMilliseconds(int frames, const std::function<void()>& frame) {
    // `std::clock` adds up the time of all threads in the process: 0.9 s over 180 frames is 5 ms a
    // frame, even if the wall clock showed less.
    const std::clock_t start = std::clock();
    Repeat(frames, frame);
    return 1000.0 * (std::clock() - start) / CLOCKS_PER_SEC / frames;
}

/// `fields` and `backdrop` go into the ring's node and behind it.
double MeasureLowTierRing(std::string_view backdrop, std::string_view fields, std::vector<Entrant> users,
                          std::vector<Entrant> opponents) {
    const World world;
    // Set before the ring is built, so that everything it loads already finds the low tier.
    QelLODManager::SetLowEndForced(true);
    // Both strings are pasted into JSON as they are: `backdrop` must end with a comma and `fields`
    // must begin with one, or both stay empty. Doubled braces stand for single ones in the format.
    const JsonDocument node = JsonDocument::Parse(fmt::format(
        R"({{"canvas": 0, "children": [{} {{"use": "battle/fight-ring", "anchor": "top" {}}}]}})", backdrop, fields));
    const auto ring = Templates::Build(node.GetRoot())->GetComponentInChildren<WrestlerFightController>();
    ring->LoadTeam(PlayerType::User, std::move(users));
    ring->LoadTeam(PlayerType::Opponent, std::move(opponents));
    // One second of frames goes unmeasured, so that work done only at the start does not count.
    Repeat(framesPerSecond, RunDrawn);
    return MeasureFrameMilliseconds(3 * framesPerSecond, RunDrawn);
}

/// The sample fight of three against three, at the player's first turn.
Ref<FightSample> StartFight() {
    Instantiate("ui/services");
    MakeSamplePlayer();
    const JsonDocument node =
        JsonDocument::Parse(R"({"canvas": 0, "class": "FightSample", "stageTemplate": "battle/fight-stage"})");
    const auto sample = Templates::Build(node.GetRoot())->GetComponent<FightSample>();
    sample->Start(FightSample::MakeSetup("mothwing,oma,comet/lobster,yeti,phantom", 1));
    while (FightShow::Instance()->GetFight()->GetPrompt() != FightPrompt::Turn) RunUnseen();
    // Three more seconds let what the first turn has set in motion come to rest.
    Repeat(3 * framesPerSecond, RunUnseen);
    return sample;
}

/// The strap is at its busiest with all moves ready and a card open.
void LightUpStrap() {
    // Works on the running fight itself, so the meters stay full for the frames that follow.
    Fight& fight = FightShow::Instance()->GetFight()->GetFight();
    for (std::optional<AbilityState>& move : fight.GetActive(PlayerType::User).AbilitySet) {
        // A slot without a move is empty and is passed over.
        if (move) move->FillAbilityMeter(move->MaxFillAmount);
    }
    MoveTray::Instance()->ShowPrompt(FightPrompt::Turn);
    MoveTray::Instance()->SelectSlot(0);
    Repeat(3 * framesPerSecond, RunUnseen);
}

}  // namespace

FIGURES(TheRingInTheLowTier) {
    // One window serves both rings, and it must exist before either is built.
    const GlContext window({.title = "", .size = {640, 1138}, .offscreen = true});
    const double pair = MeasureLowTierRing(R"({"image": "ring/closed-curtain", "anchor": "top", "box": [640, 470]},)",
                                           R"(, "hallView.enabled": false)", {{"mothwing"}}, {{"lobster"}});
    const double teams =
        MeasureLowTierRing("", "", {{"mothwing"}, {"oma"}, {"comet"}}, {{"lobster"}, {"yeti"}, {"phantom"}});
    Figure{"a frame of two teams in their hall, drawn in the low tier",
           teams,
           "ms",
           "two wrestlers before a flat picture",
           pair,
           "at most 1.5 times",
           teams <= 1.5 * pair}
        .Print();
}

FIGURES(AFrameOfAFight) {
    Tables::LoadAll(ContentFolder::Demo());
    Language::ReloadLanguage();
    {
        // The block ends this world before the next one is made, and before the tables are
        // unloaded.
        const World world;
        const Ref<FightSample> sample = StartFight();
        LightUpStrap();
        // Counted over 120 frames while nothing is played. A single allocation misses the goal, so
        // whatever happens once must be over by now.
        const size_t allocations = CountAllocations([] { Repeat(2 * framesPerSecond, RunUnseen); });
        const double waiting = MeasureFrameMilliseconds(2 * framesPerSecond, RunUnseen);
        // From here on the computer plays, so the values for the waiting fight have to be taken
        // above.
        CallByName(*sample, "SetComputerPlaying", true);
        // 1800 frames, half a minute of the game, so that the mean covers many moves.
        const double busy = MeasureFrameMilliseconds(30 * framesPerSecond, RunUnseen);
        Figure{"a frame of a busy fight, without drawing",
               busy,
               "ms",
               "while it waits for a tap",
               waiting,
               "under 1 ms",
               busy < 1}
            .Print();
        Figure{"allocations while the fight waits for a tap",
               static_cast<double>(allocations),
               "",
               "frames",
               2 * framesPerSecond,
               "none",
               allocations == 0}
            .Print();
    }
    {
        // Declared before the world and so destroyed after it: the world's objects still have a
        // context when they go.
        const GlContext window({.title = "", .size = {640, 1138}, .offscreen = true});
        const World world;
        QelLODManager::SetLowEndForced(false);
        const Ref<FightSample> sample = StartFight();
        const auto countCalls = [] {
            // The counter is a running total, so one frame's calls are the difference around it.
            const int64_t before = Mesh::GetDrawCallCount();
            RunDrawn();
            return static_cast<double>(Mesh::GetDrawCallCount() - before);
        };
        const double waiting = countCalls();
        CallByName(*sample, "SetComputerPlaying", true);
        double most = 0;
        // 400 times four unseen frames and a drawn one make 2000 frames, about 33 s of the game.
        // Drawing only every fifth frame covers a longer stretch of the fight in the same time.
        Repeat(400, [&] {
            Repeat(4, RunUnseen);
            most = std::max(most, countCalls());
        });
        Figure{"the most draw calls of a busy fight, with its HUD",
               most,
               "",
               "while it waits for a tap",
               waiting,
               "at most 40",
               most <= 40}
            .Print();
    }
    Tables::UnloadAll();
}
