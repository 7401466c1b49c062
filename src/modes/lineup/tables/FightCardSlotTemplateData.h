#pragma once

#include "core/tables/DataManager.h"
#include "roster/rules/FightCardSlotRequirement.h"

/// One bucket of places in the line-up of a fight card or a feud.
class FightCardSlotTemplateData : public LoadableData {
public:
    /// A text key.
    std::string Title;
    /// The bucket, counted from 1, in which the places stand.
    int Tier = 1;
    int SlotCount = 0;
    /// The boosts of the wrestlers who stand here.
    std::vector<std::string> BonusIDs;
    /// They hold for the first places, in order. The others admit everybody.
    std::vector<FightCardSlotRequirement> SlotReqs;

    void Populate(const JsonObject& row) override;
};

class FightCardSlotTemplateDataManager
    : public DataManager<FightCardSlotTemplateDataManager, FightCardSlotTemplateData> {
public:
    FightCardSlotTemplateDataManager() : DataManager("db_FightCardSlot.json") {}
};
