/*
 * Loads the seasons with their tournaments and finds the one that runs at a given time, repeating
 * the whole schedule without end. AddRow completes a row from the season's first one and turns its
 * times into UTC before it builds the entry. The entry keeps those finished columns, and
 * FindTournamentAt later copies them, moves the times and builds a new entry from the result.
 * Seasons and tournaments have to be in order of time, because the first start and the last end
 * give the length of one run.
 */
#include "modes/pvp/tables/PVPScheduleData.h"

#include <unicode/timezone.h>

#include "core/tables/RowReferences.h"
#include "core/time/ServerClock.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pvp/tables/PVPRewardData.h"
#include "profile/tables/Cells.h"

TABLE(PVPScheduleDataManager);

namespace {

/// How far the wall clock of the US Pacific coast is ahead of UTC. `time` is UTC, or what that clock reads.
TimeSpan GetPacificOffset(DateTime time, bool isWallClock) {
    static const std::unique_ptr<icu::TimeZone> zone(icu::TimeZone::createTimeZone("America/Los_Angeles"));
    int32_t offset = 0, daylightSaving = 0;
    UErrorCode status = U_ZERO_ERROR;
    // ICU counts in milliseconds and gives the standard offset and the daylight saving apart, so
    // the two are added. In winter the sum is -8 hours, in summer -7.
    zone->getOffset(static_cast<UDate>(time.time_since_epoch().count()), isWallClock, offset, daylightSaving, status);
    return TimeSpan(offset + daylightSaving);
}

DateTime PacificToUtc(DateTime wallClock) {
    // The offset is negative, so subtracting it moves the time forward: 10:00 on the winter wall
    // clock becomes 18:00 UTC.
    return wallClock - GetPacificOffset(wallClock, true);
}
DateTime UtcToPacific(DateTime time) {
    return time + GetPacificOffset(time, false);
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
    // An id that finds nothing leaves null instead of throwing, since a tournament may do without
    // these rewards.
    MilestoneReward = PVPMilestoneRewardDataManager::Instance().GetData(text("MilestoneRewardTable"), AllowNull);
    LeaderboardReward = PVPLeaderboardRewardDataManager::Instance().GetData(text("LeaderboardRewardTable"), AllowNull);
    EventCarouselID = text("EventCarousel_ID");
    BackgroundArt = Cells::LoadPath(row, "BackgroundArt", "UI/PVPOTA/");
    BannerArt = Cells::LoadPath(row, "BannerArt", "UI/PVPOTA/");
    const std::string logo = QZUtils::LoadString(row, "LogoArt", "FrontEnd_EventLogo_Vs");
    // Without this check an empty name would leave the bare folder as a path.
    if (!logo.empty()) LogoArt = "UI/EventLogos/" + logo;
    AdvertisementTemplate = text("AdvertisementPrefab");
    IsNewSeason = QZUtils::LoadBool(row, "SeasonNew", false);
    // The tournament's own times are the fallback, so they have to be read before these two.
    SeasonStartTime = QZUtils::LoadDateTime(row, "SeasonStart", TournamentStartTime);
    SeasonEndTime = QZUtils::LoadDateTime(row, "SeasonEnd", TournamentEndTime);
}

int64_t PVPTournamentEntry::GetSecondsUntilTournamentEnd() const {
    // After the end the difference is negative and becomes 0.
    return std::max<int64_t>(QZUtils::EpochTime(TournamentEndTime) - QZUtils::EpochTime(), 0);
}

// The first row of a season speaks for the whole season.
void PVPScheduleData::AddRow(const JsonObject& ownRow) {
    // The changes go into a copy that the entry keeps as its columns. Later rows and
    // FindTournamentAt thus find inherited values and UTC times there.
    JsonObject row = ownRow;
    for (const char* column : {"SeasonDisplayName", "LeaderboardRewardTable"}) {
        if (!Tournaments.empty() && Cells::LoadText(row, column).empty())
            row[column] = Cells::LoadText(Tournaments.front().columns, column);
    }
    for (const char* column : {"Start", "End", "SeasonStart", "SeasonEnd"}) {
        // A time that is not given stays out of the row, so the fallbacks for the season's times
        // still work.
        if (const auto wallClock = QZUtils::LoadDateTimeOrNull(row, column))
            row[column] = QZUtils::ToIsoText(PacificToUtc(*wallClock));
    }
    PVPTournamentEntry& entry = Tournaments.emplace_back(row);
    entry.SeasonID = ID;
    const auto check = [&](std::string_view column, const LoadableData* found) {
        const std::string id = Cells::LoadText(row, column);
        // An empty cell is a valid way to have none. Only an id that is given and leads nowhere is
        // reported.
        if (!found && !id.empty()) ReportUnknownId(*this, id);
    };
    check("QuestID", entry.Quest);
    check("MilestoneRewardTable", entry.MilestoneReward);
    check("LeaderboardRewardTable", entry.LeaderboardReward);
}

PVPScheduleDataManager::PVPScheduleDataManager() : GroupedDataManager("db_PVPSchedule.json") {
    // The entries hold pointers into these three tables, which have to be filled before the
    // schedule's rows are read.
    AddDependency(QuestDataManager::Instance());
    AddDependency(PVPMilestoneRewardDataManager::Instance());
    AddDependency(PVPLeaderboardRewardDataManager::Instance());
}

// The wall clock repeats, not the instants: daylight saving may have begun or ended since.
std::optional<PVPTournamentEntry> PVPScheduleDataManager::FindTournamentAt(DateTime time) const {
    if (GetDatabase().empty()) return {};
    const DateTime start = UtcToPacific(GetDatabase().front()->Tournaments.front().TournamentStartTime);
    const TimeSpan length = UtcToPacific(GetDatabase().back()->Tournaments.back().TournamentEndTime) - start;
    // Before the first start nothing runs. The test also keeps the division below from a negative
    // dividend and from a length of zero.
    if (UtcToPacific(time) < start || length <= TimeSpan(0)) return {};
    // The division drops the fraction and leaves the number of complete runs. With a length of 28
    // days and a time 65 days after the start, it gives 2 and a shift of 56 days.
    const TimeSpan shift = (UtcToPacific(time) - start) / length * length;
    // The shift is added on the wall clock and only then turned back into UTC. A start at 10:00
    // stays at 10:00, though its UTC time may move from 18:00 to 17:00.
    const auto repeat = [&](DateTime date) { return PacificToUtc(UtcToPacific(date) + shift); };
    for (const PVPScheduleData* season : GetDatabase()) {
        for (const PVPTournamentEntry& entry : season->Tournaments) {
            // The end is exclusive, so when one tournament starts at the moment another ends, that
            // moment belongs to the later one.
            if (time < repeat(entry.TournamentStartTime) || time >= repeat(entry.TournamentEndTime)) continue;
            const auto write = [&](DateTime date) { return QZUtils::ToIsoText(repeat(date)); };
            const PVPTournamentEntry &first = season->Tournaments.front(), &last = season->Tournaments.back();
            JsonObject row = entry.columns;
            // Without times of its own, the season reaches from its first tournament to its last.
            // They are written out below because the constructor would fall back on this one
            // tournament's times.
            const DateTime seasonStart = QZUtils::LoadDateTime(row, "SeasonStart", first.TournamentStartTime);
            const DateTime seasonEnd = QZUtils::LoadDateTime(row, "SeasonEnd", last.TournamentEndTime);
            row["TournamentID"] =
                fmt::format("{}-{}", entry.TournamentID, write(entry.TournamentStartTime).substr(0, 10));
            // The first ten characters are the date. The season takes that of its first
            // tournament, so all tournaments in the same run share one season id.
            row["SeasonID"] = fmt::format("{}-{}", entry.SeasonID, write(first.TournamentStartTime).substr(0, 10));
            row["Start"] = write(entry.TournamentStartTime);
            row["End"] = write(entry.TournamentEndTime);
            row["SeasonStart"] = write(seasonStart);
            row["SeasonEnd"] = write(seasonEnd);
            return PVPTournamentEntry(row);
        }
    }
    return {};
}
