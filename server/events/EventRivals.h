#pragma once

#include "net/protocol/EventRecords.h"
#include "server/events/RunningEvents.h"

/// The others on the leaderboard of an event, with what they have scored until now, in no order. They are the same for
/// all players of the run. They play for an hour now and then, some more and some better than others, so that the best
/// ends a little above `topPoints`.
std::vector<EventStanding> ListRivals(const RunningEvent& running, int topPoints);
