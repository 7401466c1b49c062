#pragma once

#include "net/protocol/CalendarRecords.h"

class Call;

// The timed boosts that run for the asking player.
namespace PlayerCalendar {

EventCalendarMessage Describe(Call& call);
/// Has the reply bring the calendar, because the handler has changed it.
void Announce(Call& call);
/// Starting a level then takes no heart.
bool HasInfiniteHearts(Call& call);

}  // namespace PlayerCalendar
