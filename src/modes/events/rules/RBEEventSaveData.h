#pragma once

#include "modes/events/rules/RBEUser.h"

NAMED_ENUM(ForceShownStatus, NewUnshown, CompleteUnshown, NothingToShow, NewShown, CompleteShown);

/// What the player has seen of the event in one place of the sidebar.
struct RBEEventStatus {
    std::string eventID;
    /// The place among the running events of the type.
    int IndexValue = 0;
    RBEEventType EventType = RBEEventType::Individual;
    ForceShownStatus ForceShowStatus = ForceShownStatus::NewUnshown;
    std::string CurrentStart;
    /// The score at which the sidebar's bar stands.
    int LastShownProgressCount = 0;

    void Describe(WireFields& f);
    bool operator==(const RBEEventStatus&) const = default;
};

/// The section of the player's save that remembers which events have been shown to him by themselves. So a new event
/// announces itself once, also on another device.
class RBEEventSaveData {
public:
    static constexpr std::string_view saveKey = "RBEEventSaveData";

    void Describe(WireFields& f) { f("RBEeventStatuses", statuses); }

    /// Null for an event that has had no place yet.
    RBEEventStatus* Find(std::string_view eventId);
    /// Takes the running events of one type, in their order. Each keeps its status when its place has changed, and a
    /// run that was not there before counts as new. Returns whether anything changed.
    bool Place(const std::vector<RBEEventPtr>& running);

private:
    /// By type and place: "Individual0".
    std::map<std::string, RBEEventStatus> statuses;
};
