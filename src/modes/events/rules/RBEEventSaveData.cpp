#include "modes/events/rules/RBEEventSaveData.h"

namespace {

/// The save has an enum's members by name.
template <class Enum>
void DescribeName(WireFields& f, std::string_view key, Enum& value) {
    std::string name(GetEnumName(value));
    f(key, name);
    value = ParseEnum<Enum>(name).value_or(value);
}

}  // namespace

void RBEEventStatus::Describe(WireFields& f) {
    f("eventID", eventID);
    f("IndexValue", IndexValue);
    DescribeName(f, "EventType", EventType);
    DescribeName(f, "ForceShowStatus", ForceShowStatus);
    f("CurrentStart", CurrentStart);
    f("LastShownProgressCount", LastShownProgressCount);
}

RBEEventStatus* RBEEventSaveData::Find(std::string_view eventId) {
    for (auto& [key, status] : statuses) {
        if (status.eventID == eventId) return &status;
    }
    return nullptr;
}

bool RBEEventSaveData::Place(const RBEEventData& event, int index) {
    RBEEventStatus& status = statuses[fmt::format("{}{}", GetEnumName(event.EventType), index)];
    const DateTime knownStart = QZUtils::ParseDateTime(status.CurrentStart, zeroDateTime);
    if (event.StartTime <= knownStart) return false;
    status = {.eventID = event.ID,
              .IndexValue = index,
              .EventType = event.EventType,
              .CurrentStart = QZUtils::ToIsoText(event.StartTime)};
    return true;
}
