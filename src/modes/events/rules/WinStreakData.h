#pragma once

#include "core/time/DateTime.h"

/// The section of the player's save that remembers what he was last shown of his win streak.
struct WinStreakData {
    static constexpr std::string_view saveKey = "WinStreakData";

    std::string CurrentWinStreakID;
    /// The wins at which the popup was last considered; -1 for a streak that is new.
    int HighestStreakLevelDisplayed = -1;
    /// It tells the runs of an event apart.
    DateTime CurrentStreakStartTime = zeroDateTime;
    /// The wins of a streak that was lost, until the player has been shown so; else 0.
    int StreakReset = 0;

    JsonObject ToDict() const;
    void LoadFromDict(const JsonObject& section);
};
