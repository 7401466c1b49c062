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
    std::vector<CalendarEventRecord> events;

    void Describe(WireFields& f) { f.Rest("events", events); }
};

struct GetEventCalendarRequest {
    static constexpr std::string_view path = "event_calendar/get_calendar/";
    static constexpr bool isQuery = true;
    using Reply = EventCalendarMessage;
};

// Only a server with the test controls serves these two. The calendar comes with their replies.

/// Has the event run for so much longer, or begin now.
struct DebugExtendEventRequest {
    static constexpr std::string_view path = "event_calendar/debug_extend_event/";
    std::string eventId;
    std::string eventType;
    /// In seconds.
    int duration = 0;

    struct Reply {
        static constexpr MessageType type = "event_calendar/debug_extend_event";
    };

    void Describe(WireFields& f) {
        f("event_id", eventId);
        f("event_type", eventType);
        f.Within("duration", duration, 1, WireValues::largestFormInt);
    }
};

struct DebugRemoveEventRequest {
    static constexpr std::string_view path = "event_calendar/debug_remove_event/";
    std::string eventId;

    struct Reply {
        static constexpr MessageType type = "event_calendar/debug_remove_event";
    };

    void Describe(WireFields& f) { f("event_id", eventId); }
};
