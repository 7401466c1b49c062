/*
 * Reads the buffs that wrestlers give as trainers and groups the rows by wrestler group once the
 * table is loaded, so that a query is a single map lookup.
 */
#include "superstars/tables/upgrades/TrainerData.h"

#include <limits>

#include "battle/fight/rules/tables/TrainerBuffDescData.h"
#include "core/json/EnumReaders.h"
#include "core/tables/RowReferences.h"
#include "superstars/tables/SSGroupData.h"

TABLE(TrainerDataManager);

void TrainerData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    SSGroup = QZUtils::LoadString(row, "a", "");
    minTalentScore = QZUtils::LoadInt(row, "b", 0);
    // A row without an upper bound has a talent band that is open at the top.
    maxTalentScore = QZUtils::LoadInt(row, "c", std::numeric_limits<int>::max());
    trainerType = QZUtils::LoadEnum(row, "d", TrainerType::Both);
    BuffID = QZUtils::LoadString(row, "e", "");
    param1 = QZUtils::LoadString(row, "f", "");
    param2 = QZUtils::LoadFloat(row, "g");
    // The returned row is not kept. The call is here to check that BuffID names a described buff.
    FindReferencedRow<TrainerBuffDescDataManager>(*this, BuffID);
}

TrainerDataManager::TrainerDataManager() : DataManager("db_Trainer.json") {
    AddDependency(TrainerBuffDescDataManager::Instance());
    AddDependency(SSGroupDataManager::Instance());
}

void TrainerDataManager::PostLoad() {
    for (const TrainerData* row : GetDatabase()) rowsByGroup[row->SSGroup].push_back(row);
}

std::span<const TrainerData* const> TrainerDataManager::GetRowsOfGroup(std::string_view groupID) const {
    const auto found = rowsByGroup.find(groupID);
    if (found == rowsByGroup.end()) return {};
    // The span views the vector inside the map, so it must not be held past an unload of the
    // table.
    return found->second;
}
