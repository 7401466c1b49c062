#pragma once

#include "core/tables/DataManager.h"

/// A fixed picture that screens load on demand and know by an id.
class ODLMiscData : public LoadableData {
public:
    std::string TexturePath;
    /// To be fetched before the front end opens.
    bool Preload = false;

    void Populate(const JsonObject& row) override;
};

class ODLMiscDataManager : public DataManager<ODLMiscDataManager, ODLMiscData> {
public:
    ODLMiscDataManager() : DataManager("db_ODLMisc.json") {}

    /// Empty for an id without a row.
    std::string GetODLPath(std::string_view id) const;
};
