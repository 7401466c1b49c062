#pragma once

#include "core/tables/DataManager.h"

/// How a bot is built for a range of talent. The rows that share an id make one bot table.
class BotConstructionData : public LoadableData {
public:
    int TalentScoreMin = 0;
    int TalentScoreMax = 0;
    int Rarity = 1;
    /// The fraction of the talent that is spent on gear.
    float GearPercentMod = 0;

    void Populate(const JsonObject& row) override;
};

class BotConstructionDataManager : public DataManager<BotConstructionDataManager, BotConstructionData> {
public:
    BotConstructionDataManager() : DataManager("db_BotConstruction.json") {}

    /// The first row of a bot table that covers the talent, or else its last. An unknown table gives null.
    const BotConstructionData* FindRowFor(std::string_view tableID, int talent) const;
};
