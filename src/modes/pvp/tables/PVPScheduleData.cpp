#include "modes/pvp/tables/PVPScheduleData.h"

#include "core/tables/RowReferences.h"
#include "core/time/ServerClock.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pvp/tables/PVPRewardData.h"
#include "profile/tables/Cells.h"

TABLE(PVPScheduleDataManager);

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
            const std::string seasonStart = date(season->Tournaments.front().TournamentStartTime).substr(0, 10);
            JsonObject row = entry.columns;
            row["TournamentID"] =
                fmt::format("{}-{}", entry.TournamentID, date(entry.TournamentStartTime).substr(0, 10));
            row["SeasonID"] = fmt::format("{}-{}", entry.SeasonID, seasonStart);
            row["Start"] = date(entry.TournamentStartTime);
            row["End"] = date(entry.TournamentEndTime);
            return PVPTournamentEntry(row);
        }
    }
    return {};
}
