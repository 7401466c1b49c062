/*
 * Sends two analytics events, one for each phase of loading a level and one for a finished play
 * session. The level event needs a battle to ask for its level and wrestler, and its phase time
 * comes from a mark that is kept between calls.
 */
#include "app/session/SessionEvents.h"

#include <fmt/chrono.h>

#include "battle/IBattle.h"
#include "engine/scene/World.h"
#include "services/analytics/GRAnalyticsManager.h"

namespace Analytics {

namespace {

// Empty until the first mark.
struct LevelLoadWatch {
    std::optional<double> lastMark;
};

}  // namespace

void TrackLevelLoad(std::string_view location) {
    const double now = World::GetClock().GetRealTime();
    // The exchange stores the new mark and hands back the old one. Marks at 10 and 12.5 seconds
    // report 0 and then 2.5, since the first has nothing to be measured from.
    const double phaseTime = now - std::exchange(WorldService<LevelLoadWatch>().lastMark, now).value_or(now);
    const IBattle& battle = Neighbour<IBattle>();
    GRAnalyticsManager::Instance()->TrackEvent("level_loading", {{"level", battle.GetLevelIndex()},
                                                                 {"character_model", battle.GetCurrentWrestlerName()},
                                                                 {"location", location},
                                                                 {"phase_time", phaseTime}});
}

void TrackSessionEnds(DateTime start, DateTime end, bool crashed) {
    // The length keeps fractions of a second, and the end time is written in UTC.
    GRAnalyticsManager::Instance()->TrackEvent(
        "session_ends", {{"session_length_seconds", std::chrono::duration<double>(end - start).count()},
                         {"session_end_time", fmt::format("{:%m/%d/%Y %T}", fmt::gmtime(QZUtils::EpochTime(end)))},
                         {"did_crash", crashed ? "True" : "False"}});
}

}  // namespace Analytics
