#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/time/DateTime.h"

class EventCarouselData;

/// One card of home's carousel: something that is on now. It holds all that the card shows, so two equal items look
/// the same.
struct LimitedTimeEventItem {
    /// How the card looks. Its texts and its link are used where the row has none.
    const EventCarouselData* EventCarousel = nullptr;
    /// The id of what is advertised; empty if that has none.
    std::string id = {};
    /// A link without its scheme.
    std::string link = {};
    // These two are texts or text keys.
    std::string name = {};
    std::string description = {};
    std::string picture = {};
    /// The short name of the card's template. That of the row stands in for one that this game does not have.
    std::string cardTemplate = {};
    std::optional<DateTime> end = {};

    /// How far the player is from the next reward; without a goal there is nothing to reach.
    int score = 0;
    int goal = 0;
    // These three are translated, and may hold pictures.
    /// What the player can get there, or what it costs.
    std::string prize = {};
    std::string originalPrice = {};
    std::string promotion = {};
    /// Its link ends with its id, also where the row has the link.
    bool isLiveEvent = false;
    /// It leads to a rewarded video.
    bool isAdvert = false;

    bool operator==(const LimitedTimeEventItem&) const = default;
    /// Returns whether both advertise the same thing, whatever has changed about it.
    bool IsSameEvent(const LimitedTimeEventItem& other) const {
        return EventCarousel == other.EventCarousel && id == other.id;
    }

    const std::string& GetName() const;
    const std::string& GetDescription() const;
    std::string GetUri() const;
    bool IsEventActive() const;
    /// Leads to wherever it takes place.
    void JumpToEvent() const;
};
