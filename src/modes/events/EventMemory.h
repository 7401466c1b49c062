#pragma once

#include "modes/events/rules/RBEUser.h"

// What this device remembers of the player's events, in its preferences. What another account has left there is
// passed over.
namespace EventMemory {

/// The progress as the player has last seen it, and as the analytics have last heard it.
enum class Progress { Presented, Reported };

std::optional<EventProgressRecord> Find(Progress kind, std::string_view eventId);
/// Replaces all that is kept of that kind.
void Keep(Progress kind, const std::vector<EventProgressRecord>& records);
/// Replaces the record of its event.
void Keep(Progress kind, const EventProgressRecord& record);

/// An event that comes again with another end has not been looked at.
bool HasBeenLookedAt(const RBEEventData& event);
void MarkAsLookedAt(const RBEEventData& event);

}  // namespace EventMemory
