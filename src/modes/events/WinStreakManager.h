#pragma once

#include "engine/base/Event.h"
#include "modes/events/IWinStreak.h"
#include "modes/events/tables/WinStreakTables.h"
#include "net/features/GameFeature.h"

/// Keeps the win streak that the server has last told, and shows its popup by itself when there is news.
class WinStreakManager : public GameFeature, public IWinStreak {
public:
    /// Raised after each of the server's reports.
    Event<> OnCurrentStreakChange;

    static Ref<WinStreakManager> Instance() { return GameFeatureManager::Find<WinStreakManager>(); }
    std::string_view GetFeatureId() const override { return "win_streaks"; }

    void LoadWinStreak(const JsonObject& streak) override;
    std::optional<WinStreak> GetRunningWinStreak() const override;
    /// Shows the streak's popup at home, if there is news that is worth it.
    void UpdateBestShownStreakLevelWithPopup();

    /// Null while none runs in which the player takes part.
    const WinStreakEventsData* GetRunningEvent() const;
    DateTime GetCurrentEndTime() const { return currentEndTime; }
    int GetTotalWins() const { return totalWins; }
    /// The tier that the player has reached in it; 0 for none.
    int GetRunningWinStreakLevel() const;

    /// The wins of a lost streak, until the player has been shown its end; else 0.
    static int GetLostWins();
    static void MarkLossAsShown();

private:
    void SetRunningWinStreak(std::string_view eventID, int currentStreak, DateTime start);
    bool ShouldShowPopup(const WinStreakEventsData& current, int bestShownWins) const;

    const WinStreakEventsData* runningWinStreak = nullptr;
    DateTime currentEndTime = zeroDateTime;
    int totalWins = 0;
};
