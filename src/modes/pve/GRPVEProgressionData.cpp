#include "modes/pve/GRPVEProgressionData.h"

#include "core/json/FieldReaders.h"

JsonObject GRPVEProgressionData::ToDict() const {
    JsonObject section = stored;
    section["AlreadyCollectedItems"] = boost::json::value_from(AlreadyCollectedItems);
    section.emplace("QuestNewStatus-2.0", JsonObject());
    section["popupTips"] = boost::json::value_from(viewedPopupTips);
    return section;
}

void GRPVEProgressionData::LoadFromDict(const JsonObject& section) {
    using Texts = std::vector<std::string>;
    stored = section;
    LastActiveQuest = QZUtils::LoadString(section, "LastActiveQuest", "");
    viewedPopupTips = QZUtils::TryLoadList<std::string>(section, "popupTips").value_or(Texts());
    AlreadyCollectedItems = QZUtils::TryLoadList<std::string>(section, "AlreadyCollectedItems").value_or(Texts());
}
