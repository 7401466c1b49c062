#include "battle/level/rules/tables/PowerupData.h"

#include "battle/level/rules/Booster.h"
#include "battle/level/rules/powers/DWPowerupScripts.h"

TABLE(PowerupDataManager);

void PowerupData::Populate(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return QZUtils::LoadString(row, key, ""); };
    ID = text("PowerupID");
    ConsumableID = text("ConsumableID");
    PreGame = QZUtils::LoadBool(row, "PreGame", false);
    InGame = QZUtils::LoadBool(row, "InGame", false);
    PromptText = text("PromptText");
    PowerupScript = text("PowerupScript");
    Param1 = text("Param1");
    Param2 = text("Param2");
    Param3 = text("Param3");
    DWPowerupScripts::Check(Booster::From(*this));
}
