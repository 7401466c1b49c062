#include "social/factions/protocol/TrainerBuildsChatEntry.h"

#include "superstars/rules/WrestlerItem.h"

TrainerBuildsChatEntry::TrainerBuildsChatEntry(const WrestlerItem& trainee) : TrainerBuildsChatEntry() {
    SSID = trainee.Form->ID;
    for (const std::optional<Trainer>& trainer : trainee.Trainers) {
        if (trainer) Message += fmt::format("{}:{},", trainer->wrestlerID(), trainer->talent());
    }
}

JsonObject TrainerBuildsChatEntry::ToJson() const {
    JsonObject message = ChatEntryInfo::ToJson();
    message["SSID"] = SSID;
    return message;
}

void TrainerBuildsChatEntry::Deserialize(const JsonObject& message, std::string_view readerId) {
    const JsonValue* id = message.if_contains("SSID");
    SSID = id && id->is_string() ? id->get_string().c_str() : "";
    ChatEntryInfo::Deserialize(message, readerId);
}

bool TrainerBuildsChatEntry::Equals(const ChatEntryInfo& other) const {
    return ChatEntryInfo::Equals(other) && SSID == static_cast<const TrainerBuildsChatEntry&>(other).SSID;
}
