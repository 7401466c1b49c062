#pragma once

#include "core/tables/DataManager.h"

/// The two texts that describe a buff kind such as "Gem_Dmg_Perc", whatever its source. They are already localised.
class TrainerBuffDescData : public LoadableData {
public:
    /// For a buff of the player's own wrestler.
    std::string desc;
    /// For a buff of the opponent.
    std::string descAI;

    void Populate(const JsonObject& row) override;
};

class TrainerBuffDescDataManager : public DataManager<TrainerBuffDescDataManager, TrainerBuffDescData> {
public:
    TrainerBuffDescDataManager();
};
