#pragma once

#include "core/tables/DataManager.h"

/// How one kind of status effect is named, explained and drawn. The row's id is the name of its `StatusEffectType`.
class StatusEffectData : public LoadableData {
public:
    /// Text keys.
    std::string Name;
    std::string Description;
    std::string IconPath;

    void Populate(const JsonObject& row) override;
};

class StatusEffectDataManager : public DataManager<StatusEffectDataManager, StatusEffectData> {
public:
    StatusEffectDataManager() : DataManager("db_StatusEffects.json") {}
};
