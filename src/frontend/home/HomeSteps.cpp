/*
 * Keeps a table of steps for each moment of home, filled by `Register` and walked by `Run` in the
 * order of rank, then name.
 */
#include "frontend/home/HomeSteps.h"

#include "core/util/RankedFunctions.h"
#include "engine/base/Guard.h"

namespace {

RankedFunctions<HomeSteps::Step>& GetSteps(HomeMoment moment) {
    // Being local, the map is built at first use, so static initialisers in other files can
    // register in whatever order they run.
    static std::map<HomeMoment, RankedFunctions<HomeSteps::Step>> steps;
    return steps[moment];
}

}  // namespace

bool HomeSteps::Register(HomeMoment moment, int rank, std::string_view name, Step step) {
    GetSteps(moment).emplace(std::pair(rank, name), step);
    return true;
}

void HomeSteps::Run(HomeMoment moment) {
    for (const auto& [place, step] : GetSteps(moment)) Guarded(nullptr, place.second, step);
}
