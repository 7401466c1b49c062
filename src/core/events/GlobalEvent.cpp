/*
 * Keeps one event for each name, made when it is first mentioned.
 */
#include "core/events/GlobalEvent.h"

#include "core/util/Strings.h"

Event<const EventInfo&>& GlobalEvent::Named(std::string_view eventName) {
    static StringMap<Event<const EventInfo&>> events;
    return events[std::string(eventName)];
}
