#include "social/feud/tables/FactionFeudData.h"

#include "core/tables/RowReferences.h"
#include "core/time/ServerClock.h"
#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "net/protocol/FeudRecords.h"
#include "profile/tables/Cells.h"
#include "social/feud/tables/FactionFeudLeaderboardData.h"

TABLE(FactionFeudDataManager);

void FactionFeudData::Populate(const JsonObject& row) {
    ID = Cells::LoadText(row, "FactionWarID");
    Name = Cells::LoadText(row, "Name");
    priorTime = QZUtils::LoadDateTime(row, "PrepTime");
    startTime = QZUtils::LoadDateTime(row, "StartTime");
    endTime = QZUtils::LoadDateTime(row, "EndTime");
    if (priorTime == zeroDateTime || startTime < priorTime || endTime <= startTime)
        throw FieldError(FieldError::Kind::OutOfRange, "EndTime", Cells::LoadText(row, "EndTime"));
    warTimer = QZUtils::LoadInt(row, "WarTimer", 0);
    maxMember = QZUtils::LoadInt(row, "MaxMemberPerWar", 0);
    MinSuperstarsRequired = QZUtils::LoadInt(row, "MinSuperstarsRequired", 0);
    consumableLimit = QZUtils::LoadInt(row, "ConsumableLimit", 1);
    for (int i = 0; i < MAX_SLOT; ++i) {
        const std::string slotId = Cells::LoadText(row, fmt::format("FightCardSlot_{}", i + 1));
        slots[i] = FightCardSlotTemplateDataManager::Instance().GetData(slotId);
    }
    leaderboard = FindReferencedRow<FactionFeudLeaderboardDataManager>(*this, Cells::LoadText(row, "LeaderboardID"));
    scoringID = Cells::LoadText(row, "FactionFeudScoringID");

    battleHubOTAArt = Cells::LoadPath(row, "BattleHubOTAArt", "UI/FactionFeuds/");
    primaryColor1 = Cells::LoadColor(row, "PrimaryColor_1", Color::Black());
    primaryColor2 = Cells::LoadColor(row, "PrimaryColor_2", Color::Black());
    secondaryColor1 = Cells::LoadColor(row, "SecondaryColor_1", Color::Black());
    secondaryColor2 = Cells::LoadColor(row, "SecondaryColor_2", Color::Black());
    carouselIdWhileOpen = Cells::LoadText(row, "OpenStateCarousel");
    carouselIdWhilePreparing = Cells::LoadText(row, "PrepStateCarousel");
}

std::shared_ptr<const FactionFeudData> FactionFeudData::MakeForRun(const FeudRunRecord& run) {
    const FactionFeudData* row = FactionFeudDataManager::Instance().GetData(run.feudId, AllowNull);
    if (!row) return nullptr;
    const auto feud = std::make_shared<FactionFeudData>(*row);
    feud->ID = run.id;
    feud->priorTime = QZUtils::EpochToDateTime(run.priorTime);
    feud->startTime = QZUtils::EpochToDateTime(run.startTime);
    feud->endTime = QZUtils::EpochToDateTime(run.endTime);
    return feud;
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
