#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Neighbour.h"
#include "core/time/DateTime.h"

class LevelRun;
class RewardEntry;
enum class SidebarLinkSubtype;

/// The live events and missions, which score what the player does.
class ILiveEvents {
public:
    static constexpr Presence presence = Presence::Sometimes;

    // These describe the running events.

    /// What a sidebar button shows of a running event.
    struct SidebarEvent {
        std::string icon;
        DateTime end;
        int progress = 0;
        int progressNeeded = 0;
        int lastShownProgress = 0;
        /// It is complete, and nothing is left to claim.
        bool isFinished = false;
    };

    virtual int GetNumCurrentRunningRBEofType(SidebarLinkSubtype) const { return 0; }
    /// The ids of the same events, by priority.
    virtual std::vector<std::string> GetCurrentRBEIds(SidebarLinkSubtype) const { return {}; }
    /// None for an event that does not run.
    virtual std::optional<SidebarEvent> GetCurrentRBE(std::string_view /*eventId*/) const { return {}; }
    /// When the first of all running events ends; the end of time while there is none.
    virtual DateTime GetFirstEndOfCurrentRBEs() const { return DateTime::max(); }
    /// Stores and saves that the player has seen the event's present progress.
    virtual void MarkProgressShown(std::string_view /*eventId*/) {}
    /// None while no event of that category is known.
    virtual std::optional<int> GetCurrentCategoryRBEStackCount(std::string_view /*category*/) const { return {}; }

    /// A running event or mission that the popup about an item links to.
    struct Prize {
        std::string eventId;
        /// The event's name, or what the mission asks for.
        std::string name;
        std::string icon;
        DateTime end;
        bool isMission = false;
    };
    /// Those with a wanted reward that the player has not collected yet.
    virtual std::vector<Prize> FindPrizes(const std::function<bool(const RewardEntry&)>& /*isWanted*/) const {
        return {};
    }

    // These lead to the events' screens.

    virtual void OpenEvent(std::string_view /*eventId*/) {}
    virtual void OpenEventDetails(std::string_view /*eventId*/) {}
    virtual void OpenEventList() {}
    virtual void OpenCategoryEvents(std::string_view /*category*/) {}
    /// Pops back to an event's details, and returns false if they are not open below another screen.
    virtual bool ReturnToEventDetails() { return false; }

    /// Lets the running events score what this wrestler does in the level. It has not begun yet.
    virtual void FollowLevel(LevelRun&, std::string /*wrestlerID*/) {}
    /// One picture for each running event whose points a lost level forfeits.
    virtual std::vector<std::string> GetPointLossIcons() const { return {}; }
};
