#pragma once

#include "net/protocol/Message.h"

/// One run of something that is on for a limited time.
struct CalendarEventRecord {
    std::string uniqueId;
    /// What runs, such as the id of a boost.
    std::string eventId;
    std::string type;
    /// In Unix seconds.
    int64_t start = 0;
    /// In seconds.
    int duration = 0;

    void Describe(WireFields& f) {
        f("unique_id", uniqueId);
        f("event_id", eventId);
        f("type", type);
        f.Optional("start", start);
        f("duration", duration);
    }
};

/// The calendar that the server keeps for the player. It also comes with the reply that has changed it.
struct EventCalendarMessage {
    static constexpr MessageType type = "event_calendar/get_calendar";
    /// Each is a `CalendarEventRecord`.
    std::vector<JsonValue> events;

    void Describe(WireFields& f) { f.Rest("events", events); }
};

struct GetEventCalendarRequest {
    static constexpr std::string_view path = "event_calendar/get_calendar/";
    using Reply = EventCalendarMessage;
};
