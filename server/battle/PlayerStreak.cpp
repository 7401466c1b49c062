/*
 * Ties the stored streak to the win streak event that runs at the player's current level. Of
 * compares the two at each call and puts an empty streak in place once another run has begun or
 * none is left.
 */
#include "server/battle/PlayerStreak.h"

#include "modes/events/tables/WinStreakTables.h"
#include "server/battle/LevelState.h"
#include "server/frame/Call.h"

PlayerStreak& PlayerStreak::Of(Call& call) {
    PlayerStreak& streak = call.State<PlayerStreak>();
    const int level = call.State<LevelState>().currentLevel;
    const auto running = WinStreakEventsDataManager::Instance().GetCurrentScheduledWinStreak(level);
    PlayerStreak current;
    if (running) {
        current.eventId = running->event->ID;
        current.start = QZUtils::EpochTime(running->window.start);
        current.end = QZUtils::EpochTime(running->window.end.value_or(running->window.start));
    }
    // The end is not compared, so a run keeps its wins if only its end moves.
    if (current.eventId != streak.eventId || current.start != streak.start) streak = current;
    return streak;
}

JsonObject PlayerStreak::ToJson() const {
    return {{"current_streak_event_id", eventId},
            {"current_streak", std::to_string(wins)},
            {"curr_window_start", std::to_string(start)},
            {"curr_window_end", std::to_string(end)}};
}
