/*
 * Measures a frame of the campaign map while it turns, beside a frame of the same map at rest. The
 * figure loads the tables, makes a sample player with three quests done, opens the map, and lets
 * it run before timing anything. The turning frame must stay under 500 us and must not allocate.
 */
#include "Figure.h"
#include "core/language/Language.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/app/Frame.h"
#include "engine/canvas/Canvas.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/screens/map/MapCylinderController.h"
#include "modes/pve/screens/map/MapCylinderSpinWithMouse.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/MapNodeTemplateData.h"
#include "profile/SamplePlayer.h"

namespace {

constexpr int framesPerRound = 240;

/// A frame includes gathering the canvas's quads, which is where the ground and the roads are projected.
void RunMapFrame() {
    RunFrame(frameTime);
    Canvas::Of(MapCylinderController::Instance()->GetObject())->GetBatch();
}

/// Turns the map from its first quest to its boss and back.
void TurnOneFrame() {
    static int frame = 0;
    CylinderSpin& spin = MapCylinderController::Instance()->CylinderSpinScript->spin;
    // This falls from 1 to 0 and rises again over 240 frames: frame 60 gives 0.5, frame 120 gives
    // 0 and frame 240 gives 1. At 1 the angle is MaxClamp and at 0 it is MinClamp. The static
    // counter lets one round go on where the last ended.
    const float there = std::abs(++frame % framesPerRound * 2.0f / framesPerRound - 1);
    spin.SetAngle(std::lerp(spin.MinClamp, spin.MaxClamp, there));
    RunMapFrame();
}

void TurnOneRound() {
    for (int frame = 0; frame < framesPerRound; ++frame) TurnOneFrame();
}

}  // namespace

FIGURES(TheTurningMap) {
    Tables::LoadAll(ContentFolder::Demo());
    Language::ReloadLanguage();
    {
        // The block ends the world before the tables are unloaded.
        const World world;
        Instantiate("ui/services");
        MakeSamplePlayer();
        const LeagueData* league = LeagueDataManager::Instance().GetData("League_Book_1_B");
        // Taking the first three requires that the list holds at least three quests.
        for (const QuestData* quest : std::span(league->GetQuests(0)).first(3))
            Campaign::Progress().AddQuestToCompList(0, quest, 3);
        MapCylinderController::OpenCylinderMap(nullptr, 0, league);
        for (int frame = 0; frame < 180; ++frame) RunFrame(frameTime);

        const double baseline = MeasureSeconds(RunMapFrame) * 1e6;
        // One full round is turned before the counting, so what is made only when an angle is
        // first seen does not count as an allocation.
        TurnOneRound();
        const size_t allocations = CountAllocations(TurnOneRound);
        // A round is timed as a whole and then divided, so a round of 0.096 s gives 400 us a
        // frame.
        const double microseconds = MeasureSeconds(TurnOneRound) * 1e6 / framesPerRound;
        const std::string name =
            fmt::format("a frame of the turning map with {} nodes, without drawing ({} allocations in {} frames)",
                        league->MapTemplateData->Nodes.size(), allocations, framesPerRound);
        Figure{name,
               microseconds,
               "us",
               "the map at rest",
               baseline,
               "under 500 us, no allocation",
               microseconds < 500 && allocations == 0}
            .Print();
    }
    Tables::UnloadAll();
}
