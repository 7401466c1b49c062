#include "story/narrative/tables/NarrativeData.h"

TABLE(NarrativeDataManager);
TABLE(NarrativeScriptDataManager);

void NarrativeData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "NarrativeID", "");
    Template = QZUtils::LoadString(row, "Prefab", "");
    const std::string background = QZUtils::LoadString(row, "Background", "");
    if (!background.empty()) Background = "UI/Backgrounds/" + background;
}

void NarrativeScriptData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    if (const JsonObject* story = QZUtils::LoadDict(row, "content")) content = *story;
}
