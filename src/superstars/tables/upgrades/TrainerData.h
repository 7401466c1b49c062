#pragma once

#include <span>

#include "battle/fight/rules/buffs/BuffTypes.h"
#include "core/tables/DataManager.h"

/// A buff that a wrestler gives as a trainer, as long as the trainer's talent lies in the row's band.
class TrainerData : public LoadableData {
public:
    std::string SSGroup;
    int minTalentScore = 0;
    int maxTalentScore = 0;
    TrainerType trainerType = TrainerType::Both;
    /// The kind of buff, such as "Gem_Dmg_Perc".
    std::string BuffID;
    /// What the buff is limited to, such as a colour.
    std::string param1;
    /// The buff's value, which is a fraction for a buff in percent.
    float param2 = 0;

    void Populate(const JsonObject& row) override;
};

class TrainerDataManager : public DataManager<TrainerDataManager, TrainerData> {
public:
    TrainerDataManager();

    /// The rows of one group, in file order.
    std::span<const TrainerData* const> GetRowsOfGroup(std::string_view groupID) const;

private:
    void PostLoad() override;
    void OnUnload() override { rowsByGroup.clear(); }

    StringMap<std::vector<const TrainerData*>> rowsByGroup;
};
