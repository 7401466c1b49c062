#include "services/segmentation/tables/GameSegmentationData.h"

void GameSegmentationData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "id", "");
    name = QZUtils::LoadString(row, "name", ID);
    defaultValue = QZUtils::LoadString(row, "defaultValue", "");
    isActive = QZUtils::LoadBool(row, "active", false);
}
