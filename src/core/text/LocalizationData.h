#pragma once

#include "core/tables/DataManager.h"

/// One sheet of one language's texts. Its id is the language's code, "_" and the sheet's title: "PT_BR_Main".
class LocalizationData : public LoadableData {
public:
    std::string languageCode;
    std::string sheetTitle;
    std::string xmlString;

    void Populate(const JsonObject& row) override;
};

/// The sheets that come with the game's data. Once they are in, the current language is built anew from them.
class LocalizationDataManager : public DataManager<LocalizationDataManager, LocalizationData> {
public:
    LocalizationDataManager() : DataManager("db_Localization.json", {.stage = TableStage::Early}) {}

private:
    void PostLoad() override;
};
