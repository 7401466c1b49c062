#pragma once

#include "core/Neighbour.h"

/// The calendar of timed boosts that the server keeps for each player.
class IEventCalendar {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// What is left of the player's calendar event of infinite hearts.
    virtual int GetInfiniteHeartsSecondsLeft() const { return 0; }
};
