#include "story/narrative/tables/NarrativeData.h"

#include "core/util/Strings.h"

TABLE(NarrativeDataManager);
TABLE(NarrativeScriptDataManager);

namespace {

std::vector<std::string> LoadFunctions(const JsonObject& row, std::string_view key) {
    std::vector<std::string> calls = SplitTrimmed(QZUtils::LoadString(row, key, ""), ';');
    std::erase(calls, "");
    return calls;
}

}  // namespace

void NarrativeData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "NarrativeID", "");
    Template = QZUtils::LoadString(row, "Prefab", "");
    const std::string background = QZUtils::LoadString(row, "Background", "");
    if (!background.empty()) Background = "UI/Backgrounds/" + background;
    EntryFunctionCalls = LoadFunctions(row, "EntryFunctionCall");
    DisplayFunctionCalls = LoadFunctions(row, "DisplayFunctionCall");
    ExitFunctionCalls = LoadFunctions(row, "ExitFunctionCall");
}

void NarrativeScriptData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    if (const JsonObject* story = QZUtils::LoadDict(row, "content")) content = *story;
}
