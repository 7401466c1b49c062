#pragma once

#include <string_view>
#include <vector>

#include "core/Neighbour.h"
#include "profile/account/PlayerSettings.h"

/// The reminders that reach the player while the game is in the background.
class IReminders {
public:
    static constexpr Presence presence = Presence::Sometimes;

    // In seconds.
    static constexpr int64_t hour = 60 * 60;
    static constexpr int64_t day = 24 * hour;

    /// Replaces all that were scheduled.
    virtual void ScheduleLocalNotifications() {}
    virtual void CancelLocalNotifications() {}

    /// Does nothing for a moment that has passed, or for a kind that the player has switched off.
    virtual void Add(int64_t /*secondsFromNow*/, DisableNotificationType /*kind*/, std::string_view /*text*/) {}

    using Source = void (*)(IReminders& reminders);
    static std::vector<Source>& GetSources() {
        static std::vector<Source> sources;
        return sources;
    }
};

/// `void function(IReminders&)` adds what would bring the player back if he left the game now.
#define REMINDERS(function) \
    [[maybe_unused]] static const bool function##IsASource = (IReminders::GetSources().push_back(function), true)
