#include "battle/fight/rules/tables/StatusEffectData.h"

TABLE(StatusEffectDataManager);

void StatusEffectData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    Name = QZUtils::LoadString(row, "n", "");
    Description = QZUtils::LoadString(row, "d", "");
    const std::string icon = QZUtils::LoadString(row, "i", "");
    IconPath = icon.empty() ? "" : "UI/" + icon;
}
