#include "modes/pvp/tables/PVPScheduleData.h"

#include <unicode/timezone.h>

#include "core/tables/RowReferences.h"
#include "core/time/ServerClock.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pvp/tables/PVPRewardData.h"
#include "profile/tables/Cells.h"

TABLE(PVPScheduleDataManager);

namespace {

DateTime PacificToUtc(DateTime wallClock) {
    static const std::unique_ptr<icu::TimeZone> zone(icu::TimeZone::createTimeZone("America/Los_Angeles"));
    int32_t offset = 0, daylightSaving = 0;
    UErrorCode status = U_ZERO_ERROR;
    zone->getOffset(static_cast<UDate>(wallClock.time_since_epoch().count()), true, offset, daylightSaving, status);
    return wallClock - TimeSpan(offset + daylightSaving);
}

}  // namespace

PVPTournamentEntry::PVPTournamentEntry(const JsonObject& row) : columns(row) {
    const auto text = [&](std::string_view key) { return Cells::LoadText(row, key); };
    TournamentID = text("TournamentID");
    SeasonID = text("SeasonID");
    TournamentName = text("TournamentDisplayName");
    SeasonName = text("SeasonDisplayName");
    TournamentStartTime = QZUtils::LoadDateTime(row, "Start");
    TournamentEndTime = QZUtils::LoadDateTime(row, "End");
    Quest = QuestDataManager::GetDataWithDifficulty(text("QuestID"), 0);
    MilestoneReward = PVPMilestoneRewardDataManager::Instance().GetData(text("MilestoneRewardTable"), AllowNull);
    LeaderboardReward = PVPLeaderboardRewardDataManager::Instance().GetData(text("LeaderboardRewardTable"), AllowNull);
    EventCarouselID = text("EventCarousel_ID");
    BackgroundArt = Cells::LoadPath(row, "BackgroundArt", "UI/PVPOTA/");
    BannerArt = Cells::LoadPath(row, "BannerArt", "UI/PVPOTA/");
    const std::string logo = QZUtils::LoadString(row, "LogoArt", "FrontEnd_EventLogo_Vs");
    if (!logo.empty()) LogoArt = "UI/EventLogos/" + logo;
    AdvertisementTemplate = text("AdvertisementPrefab");
    IsNewSeason = QZUtils::LoadBool(row, "SeasonNew", false);
    SeasonStartTime = QZUtils::LoadDateTime(row, "SeasonStart");
    SeasonEndTime = QZUtils::LoadDateTime(row, "SeasonEnd");
}

int64_t PVPTournamentEntry::GetSecondsUntilTournamentEnd() const {
    return std::max<int64_t>(QZUtils::EpochTime(TournamentEndTime) - QZUtils::EpochTime(), 0);
}

// The first row of a season speaks for the whole season.
void PVPScheduleData::AddRow(const JsonObject& ownRow) {
    JsonObject row = ownRow;
    for (const char* column : {"SeasonDisplayName", "LeaderboardRewardTable"}) {
        if (!Tournaments.empty() && Cells::LoadText(row, column).empty())
            row[column] = Cells::LoadText(Tournaments.front().columns, column);
    }
    for (const char* column : {"Start", "End", "SeasonStart", "SeasonEnd"}) {
        if (const auto wallClock = QZUtils::LoadDateTimeOrNull(row, column))
            row[column] = QZUtils::ToIsoText(PacificToUtc(*wallClock));
    }
    PVPTournamentEntry& entry = Tournaments.emplace_back(row);
    entry.SeasonID = ID;
    const auto check = [&](std::string_view column, const LoadableData* found) {
        const std::string id = Cells::LoadText(row, column);
        if (!found && !id.empty()) ReportUnknownId(*this, id);
    };
    check("QuestID", entry.Quest);
    check("MilestoneRewardTable", entry.MilestoneReward);
    check("LeaderboardRewardTable", entry.LeaderboardReward);
}

PVPScheduleDataManager::PVPScheduleDataManager() : GroupedDataManager("db_PVPSchedule.json") {
    AddDependency(QuestDataManager::Instance());
    AddDependency(PVPMilestoneRewardDataManager::Instance());
    AddDependency(PVPLeaderboardRewardDataManager::Instance());
}

std::optional<PVPTournamentEntry> PVPScheduleDataManager::FindTournamentAt(DateTime time) const {
    if (GetDatabase().empty()) return {};
    const DateTime start = GetDatabase().front()->Tournaments.front().TournamentStartTime;
    const TimeSpan length = GetDatabase().back()->Tournaments.back().TournamentEndTime - start;
    if (time < start || length <= TimeSpan(0)) return {};
    const TimeSpan shift = (time - start) / length * length;
    for (const PVPScheduleData* season : GetDatabase()) {
        for (const PVPTournamentEntry& entry : season->Tournaments) {
            if (time < entry.TournamentStartTime + shift || time >= entry.TournamentEndTime + shift) continue;
            const auto date = [&](DateTime day) { return QZUtils::ToIsoText(day + shift); };
            const PVPTournamentEntry &first = season->Tournaments.front(), &last = season->Tournaments.back();
            const auto orElse = [](DateTime own, DateTime other) { return own == zeroDateTime ? other : own; };
            JsonObject row = entry.columns;
            row["TournamentID"] =
                fmt::format("{}-{}", entry.TournamentID, date(entry.TournamentStartTime).substr(0, 10));
            row["SeasonID"] = fmt::format("{}-{}", entry.SeasonID, date(first.TournamentStartTime).substr(0, 10));
            row["Start"] = date(entry.TournamentStartTime);
            row["End"] = date(entry.TournamentEndTime);
            row["SeasonStart"] = date(orElse(entry.SeasonStartTime, first.TournamentStartTime));
            row["SeasonEnd"] = date(orElse(entry.SeasonEndTime, last.TournamentEndTime));
            return PVPTournamentEntry(row);
        }
    }
    return {};
}
