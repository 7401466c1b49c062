#include "modes/events/EventAnalytics.h"

#include "modes/events/RBEManager.h"
#include "services/analytics/AnalyticsTime.h"
#include "services/analytics/GRAnalyticsManager.h"

namespace Analytics {

namespace {

JsonObject DescribeLiveEvent(const RBEUser& user, std::string_view action) {
    const RBEEventData& event = *user.Event;
    const bool isFaction = event.EventType == RBEEventType::Faction;
    const int score = user.Progress.score;
    return {{"event_type", GetEnumName(event.EventType)},
            {"player_points", isFaction ? 0 : score},
            {"faction_points", isFaction ? score : 0},
            {"segment_id", user.Progress.segment},
            {"start_time", FormatTime(event.StartTime)},
            {"end_time", FormatTime(event.EndTime)},
            {"required_points", RBEGoal::Of(event, &user).needed},
            {"rbe_event_id", event.ID},
            {"action", action}};
}

void TrackLiveEvent(const RBEUser& user, std::string_view action) {
    JsonObject parameters = DescribeLiveEvent(user, action);
    const std::vector<RBEPointMethodEntry> methods = user.GetAllMethodList();
    if (!methods.empty()) parameters["objective_type"] = methods.front().Data->ID;
    GRAnalyticsManager::Instance()->TrackEvent("rbe", std::move(parameters));
}

void TrackMission(const MissionTileCell& cell, std::string_view action) {
    JsonObject parameters{{"type", GetEnumName(cell.Event->EventType)},
                          {"mission_id", cell.Event->ID},
                          {"mission_name", cell.Event->EventName},
                          {"mission_description", cell.Event->Description},
                          {"condition_quantity", cell.target},
                          {"condition_progress", cell.point},
                          {"action", action}};
    if (cell.PointMethod) {
        parameters["condition"] = cell.PointMethod->CompletionCondition;
        if (!cell.PointMethod->CompletionType1.empty())
            parameters["action_requirement"] = cell.PointMethod->CompletionType1;
        if (!cell.PointMethod->CompletionType2.empty())
            parameters["char_requirement"] = cell.PointMethod->CompletionType2;
    }
    for (int i = 0; cell.MSEntry && i < std::ssize(cell.MSEntry->RewardEntries); ++i) {
        parameters[fmt::format("reward_{}_quantity", i + 1)] = cell.MSEntry->RewardEntries[i].Amount;
        parameters[fmt::format("reward_item_{}", i + 1)] = cell.MSEntry->RewardEntries[i].GetItemID();
    }
    GRAnalyticsManager::Instance()->TrackEvent("mission", std::move(parameters));
}

}  // namespace

bool TrackRBEProgress(const RBEUser& user, int reportedScore) {
    if (user.Progress.score <= reportedScore) return false;
    const bool isComplete = RBEGoal::Of(*user.Event, &user).IsReached();
    bool hasReported = false;
    for (const RBEPointMethodEntry& entry : user.GetAllMethodList()) {
        if (user.GetProgressPoint(entry) == 0 && entry.Data->CompletionProgress == 0) continue;
        JsonObject parameters = DescribeLiveEvent(user, isComplete ? "complete" : "progress");
        parameters["objective_type"] = entry.Data->ID;
        parameters["objective_points"] = user.Progress.score - reportedScore;
        GRAnalyticsManager::Instance()->TrackEvent("rbe", std::move(parameters));
        hasReported = true;
    }
    return hasReported;
}

void TrackRBEReward(const RBEUser& user) {
    TrackLiveEvent(user, "claim");
}

void TrackRBEOpen(const RBEUser& user) {
    TrackLiveEvent(user, "open");
}

void TrackMissionProgress(const MissionTileCell& before, const MissionTileCell& now) {
    TrackMission(now, now.GetReachedMilestoneCount() > before.GetReachedMilestoneCount() ? "complete" : "progress");
}

void TrackMissionClaimed(const MissionTileCell& cell) {
    TrackMission(cell, "claimed");
    if (cell.Event->EventType == RBEEventType::Achievement)
        GRAnalyticsManager::Instance()->UpdateProperty("Adjust_AchievementClaimCount", 1);
}

}  // namespace Analytics
