#pragma once

#include "core/tables/DataManager.h"

/// A booster of the level game that is counted on the device. These serve while the gate of consumable boosts is off.
class PowerupData : public LoadableData {
public:
    std::string ConsumableID;
    /// Whether it is chosen before a level, and whether it has a button during one.
    bool PreGame = false;
    bool InGame = false;
    /// It is shown as it stands while the player aims.
    std::string PromptText;
    std::string PowerupScript;
    std::string Param1;
    std::string Param2;
    std::string Param3;

    void Populate(const JsonObject& row) override;
};

class PowerupDataManager : public DataManager<PowerupDataManager, PowerupData> {
public:
    PowerupDataManager() : DataManager("db_Powerups.json") {}
};
