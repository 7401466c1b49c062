#include "services/age/AgeFeaturesData.h"

#include "core/json/EnumReaders.h"

TABLE(AgeFeaturesDataManager);

void AgeFeaturesData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "LockedMenuType", "");
    MenuAgeLocked = QZUtils::TryParseEnum<MenuType>(ID).value_or(MenuType::None);
}
