#include "resources/bundles/ODLMiscData.h"

TABLE(ODLMiscDataManager);

void ODLMiscData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    TexturePath = "UI/" + QZUtils::LoadString(row, "ODLTexturePath", "");
    Preload = QZUtils::LoadBool(row, "Preload", false);
}

std::string ODLMiscDataManager::GetODLPath(std::string_view id) const {
    const ODLMiscData* row = GetData(id, AllowNull);
    return row ? row->TexturePath : "";
}
