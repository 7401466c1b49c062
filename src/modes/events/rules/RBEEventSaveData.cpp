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

bool RBEEventSaveData::Place(const std::vector<RBEEventPtr>& running) {
    const auto before = statuses;
    std::erase_if(statuses, [&](const auto& entry) {
        return std::ranges::any_of(running, [&](const auto& event) { return event->ID == entry.second.eventID; });
    });
    for (int index = 0; const RBEEventPtr& event : running) {
        RBEEventStatus status{
            .eventID = event->ID, .EventType = event->EventType, .CurrentStart = QZUtils::ToIsoText(event->StartTime)};
        const auto known = std::ranges::find(before, event->ID, [](const auto& entry) { return entry.second.eventID; });
        if (known != before.end() &&
            event->StartTime <= QZUtils::ParseDateTime(known->second.CurrentStart, zeroDateTime))
            status = known->second;
        status.IndexValue = index++;
        statuses[fmt::format("{}{}", GetEnumName(event->EventType), status.IndexValue)] = std::move(status);
    }
    return statuses != before;
}
