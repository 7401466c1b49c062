#include "modes/events/rules/BoardPoints.h"

#include "battle/level/rules/LevelRun.h"
#include "modes/events/rules/Deed.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/events/tables/RBEPointMethodData.h"

int GetBoardPoints(const RBEEventData& event, const LevelRun& run, std::string_view wrestlerID) {
    if (!event.PointMethodGroup) return 0;
    const auto& methods = event.PointMethodGroup->MethodEntries;
    std::vector<int> counts(methods.size());
    const DeedListener count = [&](const Deed& deed) {
        for (size_t i = 0; i < methods.size(); ++i) counts[i] += methods[i]->Validate(deed);
    };
    const BlastTallies& tallies = run.game.GetBlastTallies();
    tallies.ForEachBlastedPiece([&](std::string_view name, int pieces) { TellOfPieces(name, pieces, count); });
    tallies.ForEachMatchLength([&](int length, int matches) { TellOfMatches(length, matches, count); });
    TellOfPower(wrestlerID, run.power.powerUseCount, count);

    int points = 0;
    for (size_t i = 0; i < methods.size(); ++i) points += methods[i]->GetScore(counts[i]);
    return points;
}
