#pragma once

#include <optional>
#include <string>

#include "core/Neighbour.h"
#include "core/time/DateTime.h"

/// What the carousel of the home screen advertises: anything that is on for a limited time.
struct LimitedTimeEventItem {
    std::string id;
    // These are text keys.
    std::string name;
    std::string description;
    std::optional<DateTime> end;
};

/// The carousel of the home screen, whose tiles also stand on other screens.
class ICarousel {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    virtual bool IsEventActive(const LimitedTimeEventItem&) const { return true; }
    /// Leads to wherever it takes place.
    virtual void JumpToEvent(const LimitedTimeEventItem&) {}
};
