// What runs now, how far the player is in it, and the rewards of his milestones.

#include "core/time/DateTime.h"
#include "modes/events/tables/RBEEventData.h"
#include "server/events/MissionBoard.h"
#include "server/events/PlayerEvents.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"

namespace {

RulesBasedEventsMessage GetRulesBasedEvents(Call& call, const GetRulesBasedEventsRequest&) {
    RulesBasedEventsMessage message;
    for (const RunningEvent& running : PlayerEvents::Of(call).GetRunning()) {
        JsonObject& row = message.events.emplace_back(running.event->columns);
        row["StartTime"] = QZUtils::ToIsoText(QZUtils::EpochToDateTime(running.start));
        row["EndTime"] = QZUtils::ToIsoText(QZUtils::EpochToDateTime(running.end));
        row.erase("RepeatsWeekly");
    }
    MissionBoard::Tell(call);
    return message;
}
HANDLER(GetRulesBasedEvents);

RulesBasedEventsProgressMessage GetRulesBasedEventsProgress(Call& call, const GetRulesBasedEventsProgressRequest&) {
    const PlayerEvents& events = PlayerEvents::Of(call);
    RulesBasedEventsProgressMessage message;
    for (const RunningEvent& running : events.GetRunning())
        message.progress.push_back(events.DescribeProgress(running));
    return message;
}
HANDLER(GetRulesBasedEventsProgress);

GetRulesBasedEventProgressRequest::Reply GetRulesBasedEventProgress(Call& call,
                                                                    const GetRulesBasedEventProgressRequest& request) {
    const PlayerEvents& events = PlayerEvents::Of(call);
    return {request.eventId, events.DescribeProgress(events.RequireRunning(request.eventId))};
}
HANDLER(GetRulesBasedEventProgress);

GetRulesBasedEventLeaderboardRequest::Reply GetRulesBasedEventLeaderboard(
    Call& call, const GetRulesBasedEventLeaderboardRequest& request) {
    const PlayerEvents& events = PlayerEvents::Of(call);
    return {{request.eventId, events.ListStandings(events.RequireRunning(request.eventId))}};
}
HANDLER(GetRulesBasedEventLeaderboard);

ClaimRulesBasedEventMilestoneRewardRequest::Reply ClaimRulesBasedEventMilestoneReward(
    Call& call, const ClaimRulesBasedEventMilestoneRewardRequest& request) {
    PlayerEvents& events = PlayerEvents::Of(call);
    const JsonObject transaction = StoredPlayer::Of(call).BeginTransaction("rewards", "milestone reward").ToJson();
    events.ClaimMilestone(events.RequireRunning(request.eventId));
    return {transaction};
}
HANDLER(ClaimRulesBasedEventMilestoneReward);

}  // namespace
