#pragma once

#include <span>

#include "core/time/DateTime.h"

struct CalendarEventRecord;

/// The timed events of a player, such as boosts that run for some hours. It answers what is on at a moment, and what
/// changes within a span of time.
class EventCalendar {
public:
    struct Event {
        std::string uniqueID;
        /// What runs, such as the id of a boost.
        std::string eventID;
        std::string type;
        DateTime start;
        std::chrono::seconds duration{};

        explicit Event(const CalendarEventRecord& record);

        DateTime GetEndTime() const { return start + duration; }
        /// The end does not count.
        bool IsActive(DateTime now) const { return start <= now && now < GetEndTime(); }
        /// In seconds, rounded up; 0 outside the event.
        int GetRemainingTime(DateTime now) const;
    };
    using Events = std::vector<const Event*>;

    /// What is on from `start` until the next slice's.
    struct EventsTimeSlice {
        DateTime start;
        Events events;
    };

    std::vector<Event> events;

    void Populate(std::span<const CalendarEventRecord> records);
    /// Puts the event in the place of the one with the same `uniqueID`, or at the end. One without a duration only
    /// takes the other away. Returns whether there was another.
    bool UpdateEvent(const Event& event);

    /// The first of that `eventID`, or null.
    const Event* FindEvent(std::string_view eventID) const;
    /// Of the run of that `eventID` that lasts longest, in seconds; 0 if none is on.
    int GetRemainingTime(std::string_view eventID, DateTime now) const;
    /// In the calendar's order; of every type if that is empty.
    Events GetActiveEvents(DateTime now, std::string_view type = {}) const;
    /// One slice from each start and end of an event of that type on. A slice holds events of every type.
    std::vector<EventsTimeSlice> GetTimeSlices(std::string_view type = {}) const;
    /// The slices of a span. The last one is empty and begins at `end`. Of several empty slices in a row, only the
    /// first is listed.
    std::vector<EventsTimeSlice> GetTimeSlices(DateTime start, DateTime end, std::string_view type = {}) const;
};
