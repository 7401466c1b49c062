#include "server/events/PlayerCalendar.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "modes/events/rules/BoostEventCalendar.h"
#include "server/frame/Handlers.h"
#include "server/profile/WonBoosts.h"

namespace {

struct CalendarNews {
    Call& call;

    explicit CalendarNews(Call& call) : call(call) {}
    void Finish() const { call.Send(PlayerCalendar::Describe(call)); }
};

}  // namespace

EventCalendarMessage PlayerCalendar::Describe(Call& call) {
    EventCalendarMessage calendar;
    for (const auto& [boostId, run] : call.State<WonBoosts>().runs) {
        if (run.end <= QZUtils::EpochTime()) continue;
        calendar.events.push_back(ToWire(CalendarEventRecord{.uniqueId = "won-" + boostId,
                                                             .eventId = boostId,
                                                             .type = std::string(BoostEventCalendar::EVENT_TYPE_BOOST),
                                                             .start = run.start,
                                                             .duration = static_cast<int>(run.end - run.start)}));
    }
    return calendar;
}

void PlayerCalendar::Announce(Call& call) {
    call.Use<CalendarNews>();
}

bool PlayerCalendar::HasInfiniteHearts(Call& call) {
    const auto& runs = call.State<WonBoosts>().runs;
    const auto hearts = runs.find(MiscParams::InfiniteHeartsBoostID());
    return hearts != runs.end() && hearts->second.end > QZUtils::EpochTime();
}

namespace {

EventCalendarMessage GetEventCalendar(Call& call, const GetEventCalendarRequest&) {
    return PlayerCalendar::Describe(call);
}
HANDLER(GetEventCalendar);

}  // namespace
