/*
 * Compares the processor time of drawing the fight ring in the low tier with that in the high
 * tier. Each tier gets a fresh world, and its choice is forced before the ring is built. Both run
 * inside one offscreen GL context, which must exist first.
 */
#include <ctime>

#include "Figure.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "engine/app/Frame.h"
#include "engine/figures/ClayRenderer.h"
#include "engine/graphics/Gl.h"
#include "engine/graphics/GlContext.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"
#include "resources/quality/QelLODManager.h"

namespace {

/// Processor time of all threads, because a software renderer draws on several.
double MeasureRingMilliseconds(bool isLow) {
    constexpr int frames = 60;
    const World world;
    QelLODManager::SetLowEndForced(isLow);
    const JsonDocument screen = JsonDocument::Parse(R"({"canvas": 0, "children": [{"use": "battle/fight-ring"}]})");
    const auto ring = Templates::Build(screen.GetRoot())->GetComponentInChildren<WrestlerFightController>();
    ring->LoadTeam(PlayerType::User, {{"oma"}});
    ring->LoadTeam(PlayerType::Opponent, {{"robot"}});
    // Frames go on until every clay renderer has a material, so no half-built figure is measured.
    for (int frame = 0; frame < 30; ++frame) RunFrame(frameTime);
    const auto isMeshed = [](Ref<ClayRenderer> clay) { return clay->GetMaterialCount() > 0; };
    while (!std::ranges::all_of(FindAll<ClayRenderer>(), isMeshed)) RunFrame(frameTime);

    Camera& camera = FindFirst<RingCamera>()->GetCamera();
    // One drawing is finished before the clock starts, so the work of a first drawing is left out.
    camera.Render();
    glFinish();
    const std::clock_t start = std::clock();
    for (int i = 0; i < frames; ++i) {
        camera.Render();
        glFinish();
    }
    // With 1.2 s of processor time for 60 drawings, this gives 20 ms.
    return 1000.0 * (std::clock() - start) / CLOCKS_PER_SEC / frames;
}

}  // namespace

FIGURES(RingByTier) {
    const GlContext window({.title = "", .size = {640, 1138}, .offscreen = true});
    const double high = MeasureRingMilliseconds(false);
    const double low = MeasureRingMilliseconds(true);
    Figure{"ring with two wrestlers, low tier", low, "ms", "high tier", high, "at most 2/3", low <= high * 2 / 3}
        .Print();
}
