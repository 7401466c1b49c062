#include "inventory/rules/BoostItem.h"

#include <fmt/core.h>

#include "core/time/ServerClock.h"

namespace {

/// Saved dates have the hours of the 24-hour clock and yet an AM or PM: "07/04/2019 18:30:00 PM".
std::string WriteSavedDate(DateTime time) {
    const auto midnight = std::chrono::floor<std::chrono::days>(time);
    const std::chrono::year_month_day day(midnight);
    const std::chrono::hh_mm_ss clock(time - midnight);
    return fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02} {}", static_cast<unsigned>(day.month()),
                       static_cast<unsigned>(day.day()), static_cast<int>(day.year()), clock.hours().count(),
                       clock.minutes().count(), clock.seconds().count(), clock.hours().count() < 12 ? "AM" : "PM");
}

/// The mark behind the time says nothing new and may be in any language, so it is left out.
DateTime ReadSavedDate(const JsonObject& record, std::string_view key) {
    const std::string text = QZUtils::LoadString(record, key, "");
    const size_t mark = text.find(' ', text.find(':'));
    return QZUtils::ParseDateTime(std::string_view(text).substr(0, mark), zeroDateTime);
}

}  // namespace

BoostItem::BoostItem(const BoostData& row)
    : ID(row.ID),
      data(&row),
      duration_type(row.DurationType.value_or(Boost_Duration_Type::OneTime)),
      event_type(row.EventAffectType),
      logo(row.LogoTexture),
      start(row.StartTime),
      end(row.EndTime) {}

BoostItem BoostItem::Deserialize(const JsonObject& record) {
    BoostItem boost;
    boost.ID = QZUtils::LoadString(record, "ID", "");
    boost.start = ReadSavedDate(record, "Start");
    boost.end = ReadSavedDate(record, "End");
    boost.data = BoostDataManager::Instance().GetData(boost.ID, AllowNull);
    if (boost.data) boost.logo = "UI/ErasAndStables/UI_GroupLogo_Link_Gen";
    return boost;
}

void BoostItem::SaveToDict(JsonObject& record) const {
    record["ID"] = ID;
    record["Start"] = WriteSavedDate(start);
    record["End"] = WriteSavedDate(end);
}

bool BoostItem::IsEventTypeLegal(MatchMode mode) const {
    if (event_type == Boost_Event_Type::PVP) return mode != MatchMode::PVE;
    return event_type != Boost_Event_Type::PVE || mode != MatchMode::PVP;
}

void AddOneTimeBoost(std::vector<BoostItem>& oneTimeBoosts, const BoostData& row) {
    if (row.DurationType != Boost_Duration_Type::OneTime) return;
    BoostItem& boost = oneTimeBoosts.emplace_back(row);
    boost.start = QZUtils::ServerTimeUtc();
    boost.end = boost.start + std::chrono::hours(row.Duration);
}

void SaveOneTimeBoosts(std::vector<BoostItem>& oneTimeBoosts) {
    const DateTime now = QZUtils::ServerTimeUtc();
    std::erase_if(oneTimeBoosts, [&](const BoostItem& boost) { return boost.end < now; });
}

std::vector<BoostItem> GetLegalBoosts(std::vector<BoostItem> oneTimeBoosts) {
    using enum Boost_Duration_Type;
    std::vector<BoostItem> legal = std::move(oneTimeBoosts);
    SaveOneTimeBoosts(legal);
    const DateTime now = QZUtils::ServerTimeUtc();
    for (const BoostData* row : BoostDataManager::Instance().GetDatabase()) {
        const bool lasts = row->DurationType == Persistent || row->DurationType == Trophy;
        if (lasts || (row->DurationType == TimeLimited && row->IsRunning(now))) legal.emplace_back(*row);
    }
    return legal;
}
