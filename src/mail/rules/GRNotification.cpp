#include "mail/rules/GRNotification.h"

#include <algorithm>

#include "core/json/FieldReaders.h"
#include "profile/tables/Cells.h"

namespace {

using enum NotifyType;

constexpr int NOTIFY_CATEGORY_RANGE = 1000;

std::vector<std::string_view> GetNeededKeys(NotifyType type) {
    switch (type) {
    case NewTournament: return {"tourney", "season", "quest", "start", "end"};
    case LeaderboardReward: return {"tourney", "league"};
    case MilestoneReward: return {"tourney", "fame_req"};
    case RBELeaderboardReward:
    case RBEMilestoneReward: return {"event_id"};
    case LeagueChange: return {"tourney", "league", "prev_league", "promoted"};
    case FactionFeudReward: return {"rewards"};
    default: return {};
    }
}

std::string WriteTime(DateTime time) {
    const auto seconds = std::chrono::floor<std::chrono::seconds>(time);
    const auto day = std::chrono::floor<std::chrono::days>(seconds);
    const std::chrono::year_month_day date(day);
    const std::chrono::hh_mm_ss clock(seconds - day);
    return fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", static_cast<int>(date.year()),
                       static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()), clock.hours().count(),
                       clock.minutes().count(), clock.seconds().count());
}

}  // namespace

std::optional<GRNotification> GRNotification::Parse(const JsonObject& data) {
    try {
        return Read(data);
    } catch (const FieldError&) {
        return std::nullopt;
    }
}

std::optional<GRNotification> GRNotification::Read(const JsonObject& data) {
    using namespace QZUtils;
    const std::optional<NotifyType> type = ParseEnum<NotifyType>(LoadString(data, "notify_id", ""));
    if (!type || LoadLong(data, "ts") < 0) return std::nullopt;
    const auto isThere = [&](std::string_view key) { return data.contains(key); };
    if (!std::ranges::all_of(GetNeededKeys(*type), isThere)) return std::nullopt;

    GRNotification result{.notifyType = *type,
                          .id = Cells::LoadText(data, "id"),
                          .ts = LoadLong(data, "ts"),
                          .rewards = TryLoadList<std::string>(data, "rewards").value_or(std::vector<std::string>()),
                          .tournamentId = Cells::LoadText(data, "tourney"),
                          .seasonId = Cells::LoadText(data, "season"),
                          .questId = Cells::LoadText(data, "quest"),
                          .isNewSeason = LoadBool(data, "new_season", false),
                          .start = TryParseDateTime(LoadString(data, "start", "")),
                          .end = TryParseDateTime(LoadString(data, "end", "")),
                          .leagueId = Cells::LoadText(data, "league"),
                          .prevLeagueId = Cells::LoadText(data, "prev_league"),
                          .isPromoted = LoadInt(data, "promoted", 0) != 0,
                          .myRank = LoadInt(data, "rank", 0),
                          .fameRequired = LoadInt(data, "fame_req", 0),
                          .eventId = Cells::LoadText(data, "event_id"),
                          .pointsRequired = LoadInt(data, "points_req", 0)};
    if (*type == NewTournament && !(result.start && result.end)) return std::nullopt;
    return result;
}

JsonObject GRNotification::ToJson() const {
    JsonObject data{{"notify_id", GetEnumName(notifyType)}};
    const auto putText = [&](const char* key, const std::string& text) {
        if (!text.empty()) data[key] = text;
    };
    const auto putNumber = [&](const char* key, int64_t number) {
        if (number != 0) data[key] = number;
    };
    putText("id", id);
    putNumber("ts", ts);
    if (!rewards.empty()) data["rewards"] = JsonArray(rewards.begin(), rewards.end());
    putText("tourney", tournamentId);
    putText("season", seasonId);
    putText("quest", questId);
    putNumber("new_season", isNewSeason);
    if (start) data["start"] = WriteTime(*start);
    if (end) data["end"] = WriteTime(*end);
    putText("league", leagueId);
    putText("prev_league", prevLeagueId);
    if (notifyType == LeagueChange) data["promoted"] = isPromoted ? 1 : 0;
    putNumber("rank", myRank);
    putNumber("fame_req", fameRequired);
    putText("event_id", eventId);
    putNumber("points_req", pointsRequired);
    return data;
}

GRNotifyCategory GRNotification::GetCategory() const {
    return static_cast<GRNotifyCategory>(static_cast<int>(notifyType) / NOTIFY_CATEGORY_RANGE);
}
