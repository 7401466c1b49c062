#pragma once

#include "core/tables/DataManager.h"
#include "engine/base/Color.h"

/// One line of the credits.
class CreditsData : public LoadableData {
public:
    /// This is a text or a text key.
    std::string Credit;
    int FontSize = 0;
    Color TextColor;
    Color OutlineColor;

    void Populate(const JsonObject& row) override;
};

class CreditsDataManager : public DataManager<CreditsDataManager, CreditsData> {
public:
    CreditsDataManager() : DataManager("db_Credits.json") {}
};
