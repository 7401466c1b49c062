#include "battle/level/rules/tables/PowerupData.h"

#include "battle/level/rules/Booster.h"
#include "battle/level/rules/powers/DWPowerupScripts.h"

TABLE(PowerupDataManager);

void PowerupData::Populate(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return QZUtils::LoadString(row, key, ""); };
    ID = text("PowerupID");
    ConsumableID = text("ConsumableID");
    InGame = QZUtils::LoadBool(row, "InGame", false);
    PromptText = text("PromptText");
    PowerupScript = text("PowerupScript");
    Param1 = text("Param1");
    Param2 = text("Param2");
    Param3 = text("Param3");
    DWPowerupScripts::Check(Booster::From(*this));
    // Before the first move, nobody can choose a target.
    PreGame = QZUtils::LoadBool(row, "PreGame", false) && !DWPowerupScripts::Find(PowerupScript)->getReach;
}
