#pragma once

#include "core/tables/DataManager.h"

/// A faction that the cast has founded before any player came. Its members are those of `Cast` who name it.
class CastFactionData : public LoadableData {
public:
    std::string Name;
    std::string Symbol;
    std::string Status;
    int Level = 1;
    int XP = 0;
    /// Text keys.
    std::string Headline;
    std::string Description;

    void Populate(const JsonObject& row) override;
};

class CastFactions : public DataManager<CastFactions, CastFactionData> {
public:
    CastFactions() : DataManager("db_CastFactions.json") {}
};
