#pragma once

#include <cstdint>
#include <string>

#include "core/Neighbour.h"

/// The device's own service for reminders: it shows them at their time, also when the game no longer runs. A desktop
/// has none.
class ILocalNotifications {
public:
    static constexpr Presence presence = Presence::Sometimes;

    virtual void ScheduleNotification(const std::string& /*message*/, int64_t /*secondsUntilShown*/) {}
    virtual void CancelAllNotifications() {}
};
