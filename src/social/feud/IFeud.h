#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Neighbour.h"
#include "core/time/DateTime.h"
#include "inventory/rules/SlotBucket.h"

/// The feud, which sets two factions against each other.
class IFeud {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// A feud is running or being prepared.
    virtual bool HasFeud() const { return false; }
    /// Opens the running feud, and there the choice of a team if `prepares` is set.
    virtual void OpenFeud(bool /*prepares*/) {}
    /// How many of each consumable a fight of the running feud allows.
    virtual std::optional<int> GetFeudConsumableLimit() const { return {}; }
    /// The buckets of the running feud, each with the player's line-up of the same index.
    virtual std::vector<SlotBucket> GetFeudSlotBuckets() const { return {}; }
    /// The boost column of the trophy that the player's faction holds.
    virtual std::string GetTrophyBoostText() const { return {}; }
    /// The whole roster has come from the server.
    virtual void RefreshFeudRoster() {}
    virtual void CheckAndDisplayFactionFeudStartNotification() {}
    /// Takes the running feud's mark off the faction tab for good.
    virtual void MarkFeudStartSeen() {}
    /// Explains on the page of the player's faction what the feud asks of him now.
    virtual void StartFactionPageLesson() {}
};
