// The timed boosts that run for a player.

#include "core/time/ServerClock.h"
#include "inventory/tables/BoostData.h"
#include "modes/events/rules/BoostEventCalendar.h"
#include "net/protocol/CalendarRecords.h"
#include "server/frame/Deeds.h"
#include "server/frame/Handlers.h"
#include "server/frame/RequireRow.h"
#include "server/frame/ServerConfig.h"
#include "server/profile/WonBoosts.h"

namespace {

EventCalendarMessage DescribeCalendar(Call& call) {
    EventCalendarMessage calendar;
    const int64_t now = QZUtils::EpochTime();
    for (auto& [boostId, run] : call.State<WonBoosts>().runs) {
        // One that was won while a clock was ahead begins now.
        const int64_t secondsAhead = std::max<int64_t>(run.start - now, 0);
        run = {run.start - secondsAhead, run.end - secondsAhead};
        if (run.end <= now) continue;
        calendar.events.push_back(CalendarEventRecord{.uniqueId = "won-" + boostId,
                                                      .eventId = boostId,
                                                      .type = std::string(BoostEventCalendar::EVENT_TYPE_BOOST),
                                                      .start = run.start,
                                                      .duration = static_cast<int>(run.end - run.start)});
    }
    return calendar;
}

EventCalendarMessage GetEventCalendar(Call& call, const GetEventCalendarRequest&) {
    return DescribeCalendar(call);
}
HANDLER(GetEventCalendar);

struct CalendarNews {
    Call& call;

    explicit CalendarNews(Call& call) : call(call) {}
    void Finish() const { call.Send(DescribeCalendar(call)); }
};

// A player who could give himself boosts would need no others.
void RequireDeveloper(const Call& call) {
    if (!call.config.hasTestControls) Refuse(ErrorCode::NotNow);
}

DebugExtendEventRequest::Reply DebugExtendEvent(Call& call, const DebugExtendEventRequest& request) {
    RequireDeveloper(call);
    if (request.eventType != BoostEventCalendar::EVENT_TYPE_BOOST) Refuse(ErrorCode::BadRequest);
    const BoostData& boost = RequireRow<BoostDataManager>(request.eventId);
    call.State<WonBoosts>().Start(boost.ID, QZUtils::EpochTime(), request.duration);
    call.Use<CalendarNews>();
    return {};
}
HANDLER(DebugExtendEvent);

DebugRemoveEventRequest::Reply DebugRemoveEvent(Call& call, const DebugRemoveEventRequest& request) {
    RequireDeveloper(call);
    call.State<WonBoosts>().runs.erase(request.eventId);
    call.Use<CalendarNews>();
    return {};
}
HANDLER(DebugRemoveEvent);

/// A boost runs from the moment in which it is obtained.
void TellOfBoost(Call& call, const Deed& deed) {
    const auto isBoost = [](const std::string& id) { return BoostDataManager::Instance().GetData(id, AllowNull); };
    if (deed.condition == "obtainItem" && std::ranges::any_of(deed.types, isBoost)) call.Use<CalendarNews>();
}
ON_DEED(TellOfBoost);

}  // namespace
