#include "frontend/settings/tables/CreditsData.h"

TABLE(CreditsDataManager);

namespace {

Color LoadColor(const JsonObject& row, const std::string& prefix, float fallback) {
    return {QZUtils::LoadFloat(row, prefix + "R", fallback), QZUtils::LoadFloat(row, prefix + "G", fallback),
            QZUtils::LoadFloat(row, prefix + "B", fallback), QZUtils::LoadFloat(row, prefix + "A", 1)};
}

}  // namespace

void CreditsData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    Credit = QZUtils::LoadString(row, "Credit", "");
    FontSize = QZUtils::LoadInt(row, "FontSize", 30);
    TextColor = LoadColor(row, "Text", 1);
    OutlineColor = LoadColor(row, "Outline", 0);
}
