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

    /// A feud that is running or being prepared, as home's carousel shows it.
    struct Announcement {
        /// Its row in db_EventCarousel, which differs between the two.
        std::string carouselId;
        /// When the preparation, or the feud itself, is over.
        DateTime end;
    };

    virtual std::vector<Announcement> GetAnnouncements() const { return {}; }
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
    /// Queues the prize-giving of the last feud for a player who has scored in it and has not seen it.
    virtual void PresentUnseenPrizes() {}
};
