#include "social/feud/tables/FactionFeudTrophyData.h"

#include "profile/tables/Cells.h"

TABLE(FactionFeudTrophyDataManager);

void FactionFeudTrophyData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "TrophyID");
    trophyBoost = QZUtils::LoadString(row, "TrophyBoost");
    trophyArt = Cells::LoadPath(row, "TrophyArt", "UI/FactionFeuds/");
}
