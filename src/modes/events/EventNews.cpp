#include <set>

#include "battle/board/tables/LevelData.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "mail/notifications/IReminders.h"
#include "mail/notifications/ServerNotifications.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/events/tables/WinStreakTables.h"
#include "profile/account/GRPlayerData.h"
#include "social/factions/IFactions.h"

// What a player who is away hears of events.
namespace {

// Of the usual events only the first to begin and the first to end are announced, a day before. Of one that is shorter
// than a day, only the beginning is.
void RemindOfEvents(IReminders& reminders) {
    constexpr size_t mostTournaments = 5;
    const bool hasWonAllLevels =
        LevelDataManager::Instance().AtEndOfContent(GRPlayerData::Current().GetLevelProgress());
    const bool isInFaction = !Neighbour<IFactions>().GetPlayerAllianceID().empty();
    std::set<int64_t> tournamentStarts;
    std::set<int64_t> starts;
    std::set<int64_t> ends;
    for (const RBEEventData* event : RBEEventDataManager::Instance().GetDatabase()) {
        const int64_t start = RBEEventDataManager::SecondsUntilEventStart(*event);
        const int64_t end = RBEEventDataManager::SecondsUntilEventEnd(*event);
        if (event->EventPlacement == MiscParams::TournamentOfChampsLevelSequenceGroupID()) {
            if (hasWonAllLevels && start > 0) tournamentStarts.insert(start);
        } else if (event->EventType != RBEEventType::Faction || isInFaction) {
            if (start > IReminders::day) starts.insert(start - IReminders::day);
            if (end - IReminders::day > start) ends.insert(end - IReminders::day);
        }
    }
    using enum DisableNotificationType;
    while (tournamentStarts.size() > mostTournaments) tournamentStarts.erase(std::prev(tournamentStarts.end()));
    for (const int64_t start : tournamentStarts) reminders.Add(start, NewToC, "!!LOCAL_PUSH_NEW_TOC_EVENT");
    if (!starts.empty()) reminders.Add(*starts.begin(), RBE, "!!LOCAL_PUSH_START_RBE");
    if (!ends.empty()) reminders.Add(*ends.begin(), RBE, "!!LOCAL_PUSH_END_RBE");
}
REMINDERS(RemindOfEvents);

void RemindOfWinStreaks(IReminders& reminders) {
    const WinStreakEventsDataManager& events = WinStreakEventsDataManager::Instance();
    const int level = GRPlayerData::Current().currentLevel;
    const auto running = events.GetCurrentScheduledWinStreak(level);
    const auto next = events.GetNextStartingWinStreak(level);
    for (const WinStreakNotifcationsData* reminder : WinStreakNotificationsDataManager::Instance().GetDatabase()) {
        std::optional<DateTime> moment;
        if (reminder->AtEnd && running) moment = running->window.end;
        if (!reminder->AtEnd && next) moment = next->window.start;
        if (!moment) continue;
        const int64_t secondsLeft = QZUtils::EpochTime(*moment) - QZUtils::EpochTime();
        reminders.Add(secondsLeft - reminder->HoursBefore * IReminders::hour, DisableNotificationType::WinStreaks,
                      reminder->NotificationText);
    }
}
REMINDERS(RemindOfWinStreaks);

/// `number` is the player's place or his points. One that the server has not told is left out.
std::string TellPrize(const GRNotification& news, const char* key, int number) {
    const RBEEventData* event = RBEEventDataManager::Instance().GetData(news.eventId, AllowNull);
    const bool hasName = event && !event->EventName.empty();
    const std::string name = QelLocalization::Get(hasName ? event->EventName : "!!RBE_EVENT_PANEL_TITLE");
    return FillText(number > 0 ? key : "!!MAIL_RBE_REWARD_BODY",
                    {{"Event", name}, {"Rank", number}, {"Points", number}});
}

std::string TellEventRank(const GRNotification& news) {
    return TellPrize(news, "!!MAIL_RBE_REWARD_LEADERBOARD_BODY", news.myRank);
}
NEWS(RBELeaderboardReward, TellEventRank);

std::string TellEventMilestone(const GRNotification& news) {
    return TellPrize(news, "!!MAIL_RBE_REWARD_MILESTONE_BODY", news.pointsRequired);
}
NEWS(RBEMilestoneReward, TellEventMilestone);

}  // namespace
