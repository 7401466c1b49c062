#include "social/feud/tables/FactionFeudData.h"

#include "core/tables/RowReferences.h"
#include "core/time/ServerClock.h"
#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "profile/tables/Cells.h"
#include "social/feud/tables/FactionFeudLeaderboardData.h"

TABLE(FactionFeudDataManager);

void FactionFeudData::Populate(const JsonObject& newRow) {
    Read(newRow);
    if (schedules.empty() && (priorTime == zeroDateTime || startTime < priorTime || endTime <= startTime))
        throw FieldError(FieldError::Kind::OutOfRange, "EndTime", Cells::LoadText(row, "EndTime"));
}

void FactionFeudData::Read(const JsonObject& newRow) {
    row = newRow;
    ID = Cells::LoadText(row, "FactionWarID");
    Name = Cells::LoadText(row, "Name");
    priorTime = QZUtils::LoadDateTime(row, "PrepTime");
    startTime = QZUtils::LoadDateTime(row, "StartTime");
    endTime = QZUtils::LoadDateTime(row, "EndTime");
    schedules = Schedule::LoadList(row, "schedules");
    if (!schedules.empty()) {
        if (priorTime != zeroDateTime) preparation = std::max(schedules.front().start - priorTime, TimeSpan(0));
        for (Schedule& schedule : schedules) schedule.start -= preparation;
    }
    if (row.contains(nextStartColumn)) nextStart = QZUtils::LoadDateTime(row, nextStartColumn);
    warTimer = QZUtils::LoadInt(row, "WarTimer", 0);
    maxMember = QZUtils::LoadInt(row, "MaxMemberPerWar", 0);
    MinSuperstarsRequired = QZUtils::LoadInt(row, "MinSuperstarsRequired", 0);
    consumableLimit = row.contains("ConsumableLimit") ? QZUtils::LoadInt(row, "ConsumableLimit", 0) : 1;
    for (const char* column : {"FightCardSlot_1", "FightCardSlot_2", "FightCardSlot_3"}) {
        if (const auto* slot = FindReferencedRow<FightCardSlotTemplateDataManager>(*this, Cells::LoadText(row, column)))
            slots.push_back(slot);
    }
    leaderboard = FindReferencedRow<FactionFeudLeaderboardDataManager>(*this, Cells::LoadText(row, "LeaderboardID"));
    scoringID = Cells::LoadText(row, "FactionFeudScoringID");

    battleHubOTAArt = Cells::LoadPath(row, "BattleHubOTAArt", "UI/FactionFeuds/");
    backgroundOTAArt = Cells::LoadPath(row, "BackgroundOTAArt", "UI/FactionFeuds/");
    primaryColor1 = Cells::LoadColor(row, "PrimaryColor_1", Color::Black());
    primaryColor2 = Cells::LoadColor(row, "PrimaryColor_2", Color::Black());
    secondaryColor1 = Cells::LoadColor(row, "SecondaryColor_1", Color::Black());
    secondaryColor2 = Cells::LoadColor(row, "SecondaryColor_2", Color::Black());
    carouselIdWhileOpen = Cells::LoadText(row, "OpenStateCarousel");
    carouselIdWhilePreparing = Cells::LoadText(row, "PrepStateCarousel");
}

JsonObject FactionFeudData::MakeRow(std::string_view id, int64_t prior, int64_t start, int64_t end) const {
    JsonObject other = row;
    other["FactionWarID"] = id;
    other["PrepTime"] = QZUtils::ToIsoText(QZUtils::EpochToDateTime(prior));
    other["StartTime"] = QZUtils::ToIsoText(QZUtils::EpochToDateTime(start));
    other["EndTime"] = QZUtils::ToIsoText(QZUtils::EpochToDateTime(end));
    return other;
}

bool FactionFeudData::IsBeforeStart() const {
    return QZUtils::ServerTimeUtc() < startTime;
}

const std::string& FactionFeudData::GetEventCarouselID() const {
    return IsBeforeStart() ? carouselIdWhilePreparing : carouselIdWhileOpen;
}

FactionFeudDataManager::FactionFeudDataManager() : DataManager("db_FactionWars.json") {
    AddDependency(FightCardSlotTemplateDataManager::Instance());
    AddDependency(FactionFeudLeaderboardDataManager::Instance());
}
