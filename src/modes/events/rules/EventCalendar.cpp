#include "modes/events/rules/EventCalendar.h"

#include <set>

#include "net/protocol/CalendarRecords.h"

EventCalendar::Event::Event(const CalendarEventRecord& record)
    : uniqueID(record.uniqueId),
      eventID(record.eventId),
      type(record.type),
      start(QZUtils::EpochToDateTime(record.start)),
      duration(record.duration) {}

int EventCalendar::Event::GetRemainingTime(DateTime now) const {
    if (!IsActive(now)) return 0;
    return static_cast<int>(std::chrono::ceil<std::chrono::seconds>(GetEndTime() - now).count());
}

void EventCalendar::Populate(std::span<const CalendarEventRecord> records) {
    events = std::vector<Event>(records.begin(), records.end());
}

bool EventCalendar::UpdateEvent(const Event& event) {
    const bool isOn = event.duration > std::chrono::seconds(0);
    const auto known = std::ranges::find(events, event.uniqueID, &Event::uniqueID);
    if (known == events.end()) {
        if (isOn) events.push_back(event);
        return false;
    }
    isOn ? void(*known = event) : void(events.erase(known));
    return true;
}

const EventCalendar::Event* EventCalendar::FindEvent(std::string_view eventID) const {
    const auto found = std::ranges::find(events, eventID, &Event::eventID);
    return found == events.end() ? nullptr : &*found;
}

int EventCalendar::GetRemainingTime(std::string_view eventID, DateTime now) const {
    int longest = 0;
    for (const Event& event : events) {
        if (event.eventID == eventID) longest = std::max(longest, event.GetRemainingTime(now));
    }
    return longest;
}

EventCalendar::Events EventCalendar::GetActiveEvents(DateTime now, std::string_view type) const {
    Events active;
    for (const Event& event : events) {
        if ((type.empty() || event.type == type) && event.IsActive(now)) active.push_back(&event);
    }
    return active;
}

std::vector<EventCalendar::EventsTimeSlice> EventCalendar::GetTimeSlices(std::string_view type) const {
    std::set<DateTime> borders;
    for (const Event& event : events) {
        if (type.empty() || event.type == type) borders.insert({event.start, event.GetEndTime()});
    }
    std::vector<EventsTimeSlice> slices;
    for (const DateTime border : borders) slices.push_back({border, GetActiveEvents(border)});
    return slices;
}

std::vector<EventCalendar::EventsTimeSlice> EventCalendar::GetTimeSlices(DateTime start, DateTime end,
                                                                         std::string_view type) const {
    std::vector<EventsTimeSlice> slices{{start, GetActiveEvents(start)}};
    for (EventsTimeSlice& slice : GetTimeSlices(type)) {
        if (slice.start <= start || slice.start >= end) continue;
        if (!slice.events.empty() || !slices.back().events.empty()) slices.push_back(std::move(slice));
    }
    slices.push_back({end, {}});
    return slices;
}
