#pragma once

#include "core/tables/DataManager.h"

/// A tip that pops up once, at an event such as the player's arrival at a level.
class PopupTipsData : public LoadableData {
public:
    /// The event and its value, as in `PopupTipsController::TipEvent`.
    std::string TipCode;
    int TipValue = 0;
    /// These two are text keys.
    std::string Title;
    std::string Description;
    std::string TipImage;

    void Populate(const JsonObject& row) override;
};

class PopupTipsDataManager : public DataManager<PopupTipsDataManager, PopupTipsData> {
public:
    PopupTipsDataManager() : DataManager("db_PopupTips.json") {}
};
