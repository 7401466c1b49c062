#pragma once

#include "core/Neighbour.h"

/// The reminders that reach the player while the game is in the background.
class IReminders {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// Replaces all that were scheduled.
    virtual void ScheduleLocalNotifications() {}
    virtual void CancelLocalNotifications() {}
};
