#include "modes/events/rules/BoardPoints.h"

#include "battle/level/rules/LevelRun.h"
#include "modes/events/rules/PlayerAction.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/events/tables/RBEPointMethodData.h"

int GetBoardPoints(const RBEEventData& event, const LevelRun& run) {
    if (!event.PointMethodGroup) return 0;
    const BlastTallies& tallies = run.game.GetBlastTallies();
    std::map<std::string, int> pieces = tallies.GetBlastedBlockInfo();
    pieces["power_used"] = run.power.powerUseCount;
    std::map<const RBEPointMethodData*, int> counts;
    ForEachBoardAction(pieces, tallies.GetBlastedComboInfo(), [&](const PlayerAction& action) {
        for (const RBEPointMethodData* method : event.PointMethodGroup->MethodEntries)
            counts[method] += method->Validate(action);
    });
    int points = 0;
    for (const auto& [method, count] : counts) points += method->GetScore(count);
    return points;
}
