#include "battle/fight/scene/tables/VictoryAnimData.h"

#include "core/json/EnumReaders.h"
#include "core/util/QelRandom.h"

TABLE(VictoryAnimDataManager);

void VictoryAnimData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    PrefabFileName = QZUtils::LoadString(row, "PrefabFileName", "");
    Exclusive = QZUtils::LoadBool(row, "Exclusive", false);
    Tag = QZUtils::LoadBool(row, "Tag", false);
    WrestlerA_GroupID = QZUtils::LoadString(row, "WrestlerA_GroupID", "");
    WrestlerB_GroupID = QZUtils::LoadString(row, "WrestlerB_GroupID", "");
}

std::vector<const VictoryAnimData*> VictoryAnimDataManager::GetVictoryLists() const {
    std::vector<const VictoryAnimData*> common;
    for (const VictoryAnimData* row : GetDatabase()) {
        if (!row->Exclusive && !row->Tag) common.push_back(row);
    }
    return common;
}

const VictoryAnimData* VictoryAnimDataManager::ChooseVictory(std::string_view groupId) const {
    const auto isHis = [&](const VictoryAnimData& row) { return row.Exclusive && row.WrestlerA_GroupID == groupId; };
    if (const VictoryAnimData* own = Find(isHis)) return own;
    const std::vector<const VictoryAnimData*> common = GetVictoryLists();
    return common.empty() ? nullptr : common[QelRandom::GetValue(0, static_cast<int>(common.size()) - 1)];
}
