#pragma once

#include "modes/events/rules/RBEUser.h"

// What this device remembers of the player's events, in its preferences. What another account has left there is
// passed over.
namespace EventMemory {

/// The progress as the player has last seen it, and as the analytics have last heard it.
enum class Progress { Presented, Reported };

/// What is known from an earlier run of the event does not count.
std::optional<EventProgressRecord> Find(Progress kind, const RBEEventData& event);
/// Replaces what is kept of the user's event.
void Keep(Progress kind, const RBEUser& user);
/// Returns the ids of the events in which the player has scored and which are over. Each run is returned once.
std::vector<std::string> TakeEnded();
/// `TakeEnded` leaves the event's run out.
void MarkEndAsTold(const RBEEventData& event);

/// An event that comes again with another end has not been looked at.
bool HasBeenLookedAt(const RBEEventData& event);
void MarkAsLookedAt(const RBEEventData& event);

}  // namespace EventMemory
