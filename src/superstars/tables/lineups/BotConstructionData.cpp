/*
 * Gives the rarity and the gear share for a bot of a given talent, from rows that share a table id
 * and are searched in database order.
 */
#include "superstars/tables/lineups/BotConstructionData.h"

TABLE(BotConstructionDataManager);

void BotConstructionData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID");
    TalentScoreMin = QZUtils::LoadInt(row, "TalentScoreMin");
    TalentScoreMax = QZUtils::LoadInt(row, "TalentScoreMax");
    Rarity = QZUtils::LoadInt(row, "Rarity");
    GearPercentMod = QZUtils::LoadFloat(row, "GearPercentMod");
}

const BotConstructionData* BotConstructionDataManager::FindRowFor(std::string_view tableID, int talent) const {
    const BotConstructionData* last = nullptr;
    for (const BotConstructionData* row : GetDatabase()) {
        if (row->ID != tableID) continue;
        // Both ends belong to the range. With rows for 0 to 100 and 100 to 200, a talent of 100
        // takes the earlier row.
        if (row->TalentScoreMin <= talent && talent <= row->TalentScoreMax) return row;
        last = row;
    }
    // A talent below the ranges, or in a gap between them, ends here too.
    return last;
}
