/*
 * Splits the id of each row into language and title, and reloads the current texts after the
 * table.
 */
#include "core/text/LocalizationData.h"

#include "core/text/CurrentTexts.h"

TABLE(LocalizationDataManager);

void LocalizationData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    xmlString = QZUtils::LoadString(row, "XMLString", "");

    // A language code may hold an underscore itself, so the last one divides: "PT_BR_Main" gives
    // "PT_BR" and "Main".
    const size_t lastUnderscore = ID.rfind('_');
    if (lastUnderscore == std::string::npos) return;
    languageCode = ID.substr(0, lastUnderscore);
    sheetTitle = ID.substr(lastUnderscore + 1);
}

void LocalizationDataManager::PostLoad() {
    CurrentTexts::Load(CurrentTexts::GetLanguage());
}
