#pragma once

#include "core/tables/DataManager.h"
#include "ui/framework/menus/MenuType.h"

/// A menu that players below the age limit cannot open.
class AgeFeaturesData : public LoadableData {
public:
    MenuType MenuAgeLocked = MenuType::None;

    void Populate(const JsonObject& row) override;
};

class AgeFeaturesDataManager : public DataManager<AgeFeaturesDataManager, AgeFeaturesData> {
public:
    AgeFeaturesDataManager() : DataManager("db_AgeFeatures.json") {}
};
