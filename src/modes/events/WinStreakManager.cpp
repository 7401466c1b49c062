#include "modes/events/WinStreakManager.h"

#include "core/gates/FeatureSwitches.h"
#include "core/time/ServerClock.h"
#include "modes/events/rules/WinStreakData.h"
#include "profile/save/Saved.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"

GAME_FEATURE(WinStreakManager);

namespace {

/// What cannot be read counts as 0.
int64_t LoadNumber(const JsonObject& streak, std::string_view key) {
    return static_cast<int64_t>(QZUtils::LoadULong(streak, key, 0));
}

}  // namespace

void WinStreakManager::LoadWinStreak(const JsonObject& streak) {
    const JsonValue* eventID = streak.if_contains("current_streak_event_id");
    if (!eventID || !eventID->is_string() || eventID->get_string().empty()) return;
    currentEndTime = QZUtils::EpochToDateTime(LoadNumber(streak, "curr_window_end"));
    // Saves hold the start as a float had it, to the nearest 128 seconds.
    const auto start = static_cast<int64_t>(static_cast<float>(LoadNumber(streak, "curr_window_start")));
    SetRunningWinStreak(eventID->get_string(), static_cast<int>(LoadNumber(streak, "current_streak")),
                        QZUtils::EpochToDateTime(start));
}

void WinStreakManager::SetRunningWinStreak(std::string_view eventID, int currentStreak, DateTime start) {
    runningWinStreak = WinStreakEventsDataManager::Instance().GetData(eventID, AllowNull);
    const int winsBefore = std::exchange(totalWins, runningWinStreak ? currentStreak : 0);
    if (runningWinStreak) {
        WinStreakData& saved = Saved<WinStreakData>();
        if (saved.CurrentWinStreakID != eventID || saved.CurrentStreakStartTime != start) {
            saved = {.CurrentWinStreakID = std::string(eventID), .CurrentStreakStartTime = start};
            PlayerInfoScript::SaveGR();
        } else if (totalWins < winsBefore) {
            saved.StreakReset = winsBefore;
            saved.HighestStreakLevelDisplayed = 0;
            PlayerInfoScript::SaveGR();
        }
    }
    OnCurrentStreakChange.Raise();
}

const WinStreakEventsData* WinStreakManager::GetRunningEvent() const {
    const bool isRunning = runningWinStreak && currentEndTime > QZUtils::ServerTimeUtc() &&
                           runningWinStreak->InLevelRange(GRPlayerData::Current().currentLevel);
    return isRunning ? runningWinStreak : nullptr;
}

int WinStreakManager::GetRunningWinStreakLevel() const {
    const WinStreakEventsData* running = GetRunningEvent();
    return running ? running->GetStreakLevel(totalWins) : 0;
}

std::optional<IWinStreak::WinStreak> WinStreakManager::GetRunningWinStreak() const {
    const WinStreakEventsData* running = GetRunningEvent();
    if (!running) return std::nullopt;
    WinStreak streak{.eventId = running->ID, .end = currentEndTime, .totalWins = totalWins};
    if (const WinStreakLevelsData* tier = running->GetTier(GetRunningWinStreakLevel())) {
        streak.tierIcon = tier->TierIcon;
        streak.tierBoosts = tier->TierBoostsString;
    }
    return streak;
}

void WinStreakManager::UpdateBestShownStreakLevelWithPopup() {
    const WinStreakEventsData* current = GetRunningEvent();
    if (!current || !FeatureSwitches::WinStreakAutoPopUps_Active()) return;
    int& best = Saved<WinStreakData>().HighestStreakLevelDisplayed;
    if (totalWins == 0 || best >= totalWins) return;
    if (ShouldShowPopup(*current, std::exchange(best, totalWins)))
        UIScreenNoticeNode::CreateUIScreenNotice("frontEnd_WinStreaks");
    PlayerInfoScript::SaveGR();
}

int WinStreakManager::GetLostWins() {
    return Saved<WinStreakData>().StreakReset;
}

void WinStreakManager::MarkLossAsShown() {
    Saved<WinStreakData>().StreakReset = 0;
    PlayerInfoScript::SaveGR();
}

// A new event introduces itself, and a tier may be worth a word. Whoever goes from level to level reaches several
// before he is home.
bool WinStreakManager::ShouldShowPopup(const WinStreakEventsData& current, int bestShownWins) const {
    if (bestShownWins < 0 && WinStreakParams::ShowAutoPopUpOnEnterEvent()) return true;
    for (int level = current.GetStreakLevel(bestShownWins) + 1; level <= current.GetStreakLevel(totalWins); ++level) {
        const WinStreakLevelsData* tier = current.GetTier(level);
        if (tier && tier->AutoPopUpOnMainMenu) return true;
    }
    return false;
}
