/*
 * Reads opening times from table rows and finds the occurrence that contains a given time. Loading
 * is lenient: an entry that is no list, lacks a readable date or ends no later than it starts is
 * dropped, and the rest are kept. A repeating schedule is stored once and moved by whole weeks
 * when asked.
 */
#include "core/time/Schedule.h"

#include "core/json/FieldReaders.h"

namespace {

std::optional<Schedule> ReadSchedule(const JsonArray& cells) {
    const auto readDate = [&](size_t index) {
        const bool isText = index < cells.size() && cells[index].is_string();
        return isText ? QZUtils::TryParseDateTime(cells[index].get_string()) : std::nullopt;
    };
    const std::optional<DateTime> start = readDate(0), end = readDate(1);
    if (!start || !end || *end <= *start) return std::nullopt;
    return Schedule{*start, *end, cells.size() > 2 && cells[2].is_bool() && cells[2].get_bool()};
}

}  // namespace

std::vector<Schedule> Schedule::LoadList(const JsonObject& row, std::string_view key) {
    std::vector<Schedule> schedules;
    const JsonArray* list = QZUtils::TryLoadList(row, key);
    if (!list) return schedules;
    for (const JsonValue& cells : *list) {
        if (const auto schedule = cells.is_array() ? ReadSchedule(cells.get_array()) : std::nullopt)
            schedules.push_back(*schedule);
    }
    return schedules;
}

std::optional<Schedule> Schedule::FindOccurrence(DateTime time) const {
    // Rounding down gives negative weeks before `start`: a time one day earlier gives -1, eight
    // days later gives 1. The result is a single occurrence, so its `repeat` stays false.
    const auto shift = repeat ? std::chrono::floor<std::chrono::weeks>(time - start) : std::chrono::weeks(0);
    if (time < start + shift || time >= end + shift) return std::nullopt;
    return Schedule{start + shift, end + shift};
}
