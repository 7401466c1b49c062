#pragma once

#include <optional>
#include <string_view>

#include "core/Neighbour.h"
#include "core/json/Json.h"
#include "core/time/DateTime.h"

/// The streak of levels won in a row, which earns power gems for the next level.
class IWinStreak {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// Its texts belong to the tables, and last as long as these are loaded.
    struct WinStreak {
        std::string_view eventId;
        DateTime end;
        int totalWins = 0;
        /// The picture of the tier that is reached, and its power gems, as "Power_ClearArea:2". Below the first tier
        /// both are empty.
        std::string_view tierIcon;
        std::string_view tierBoosts;
    };

    /// Reads the running win streak from the player's profile message, or from the start or the end of a match.
    virtual void LoadWinStreak(const JsonObject& /*streak*/) {}
    virtual std::optional<WinStreak> GetRunningWinStreak() const { return {}; }
};
