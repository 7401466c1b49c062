#include "social/factions/tables/FactionPerkData.h"

#include "core/json/FieldReaders.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "profile/tables/Cells.h"

TABLE(FactionPerksDataManager);

void FactionPerkDataItem::Populate(const JsonObject& row) {
    Level = QZUtils::LoadInt(row, "Level", 1);
    ID = std::to_string(Level);
    Description = Cells::LoadText(row, "Desc");
    Exp = QZUtils::LoadInt(row, "Exp", Exp);
    MemberLimit = QZUtils::LoadInt(row, "MemberLimit", MemberLimit);
}

const FactionPerkDataItem* FactionPerksDataManager::GetLevel(int level) const {
    return GetData(std::to_string(level), AllowNull);
}

int FactionPerksDataManager::GetExpToNext(int level) const {
    const FactionPerkDataItem* next = GetLevel(level + 1);
    return next ? next->Exp : 0;
}

int FactionPerksDataManager::GetFactionLevelFromExp(int exp) const {
    if (GetDatabase().empty()) return 0;
    int level = 1;
    while (GetLevel(level + 1) && exp >= GetExpToNext(level)) exp -= GetExpToNext(level++);
    return level;
}

int FactionPerksDataManager::GetFactionExpMax() const {
    if (GetDatabase().empty()) return std::numeric_limits<int>::max();
    int sum = 0;
    for (int level = 1; GetLevel(level); ++level) sum += GetExpToNext(level);
    return sum;
}

std::string FactionPerksDataManager::GetFactionExpStrings(int exp, int expToNext) {
    return expToNext < 1 ? QelLocalization::Get("!!MAX") : FillText("{0} / {1}", {exp, expToNext});
}

float FactionPerksDataManager::GetFactionExpPercent(int exp, int expToNext) {
    return expToNext < 1 ? 1 : static_cast<float>(exp) / static_cast<float>(expToNext);
}
