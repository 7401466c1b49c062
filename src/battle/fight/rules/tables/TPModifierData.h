#pragma once

#include "core/tables/DataManager.h"

/// A named whole-number modifier.
class TPModifierData : public LoadableData {
public:
    int Modifier = 1;

    void Populate(const JsonObject& row) override {
        ID = QZUtils::LoadString(row, "Parameter", "");
        Modifier = QZUtils::LoadInt(row, "Value", 1);
    }
};

/// This table is not on the load list: whoever needs it loads it.
class TPModifierDataManager : public DataManager<TPModifierDataManager, TPModifierData> {
public:
    TPModifierDataManager() : DataManager("db_TPModifier.json") {}
};
