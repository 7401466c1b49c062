#include "social/factions/protocol/MileStoneChatEntry.h"

#include <fmt/ranges.h>

#include "core/json/FieldReaders.h"
#include "core/util/Strings.h"

namespace {

std::vector<std::string> LoadMilestoneIds(const JsonObject& message, std::string_view key) {
    const std::optional<std::string> ids = QZUtils::TryLoadString(message, key);
    return ids ? Split(*ids, ',') : std::vector<std::string>();
}

auto GetMilestone(const MileStoneChatEntry& entry) {
    return std::tie(entry.SSID, entry.SSIDs, entry.SSIDs_Player, entry.TextureName, entry.EventName, entry.LevelName,
                    entry.Score, entry.RosterSize);
}

}  // namespace

JsonObject MileStoneChatEntry::ToJson() const {
    JsonObject message = ChatEntryInfo::ToJson();
    message["SSID"] = SSID;
    if (!SSIDs.empty()) message["SSID_list"] = fmt::format("{}", fmt::join(SSIDs, ","));
    if (!SSIDs_Player.empty()) message["SSID_list_Player"] = fmt::format("{}", fmt::join(SSIDs_Player, ","));
    message["TextureName"] = TextureName;
    message["EventName"] = EventName;
    message["LevelName"] = LevelName;
    message["Score"] = Score;
    message["RosterSize"] = RosterSize;
    return message;
}

void MileStoneChatEntry::Deserialize(const JsonObject& message, std::string_view readerId) {
    ChatEntryInfo::Deserialize(message, readerId);
    SSID = QZUtils::LoadString(message, "SSID", "");
    SSIDs = LoadMilestoneIds(message, "SSID_list");
    SSIDs_Player = LoadMilestoneIds(message, "SSID_list_Player");
    TextureName = QZUtils::LoadString(message, "TextureName", "");
    EventName = QZUtils::LoadString(message, "EventName", "");
    LevelName = QZUtils::LoadString(message, "LevelName", "");
    Score = QZUtils::TryLoadNullableInt(message, "Score").value_or(0);
    RosterSize = QZUtils::TryLoadNullableInt(message, "RosterSize").value_or(0);
}

bool MileStoneChatEntry::Equals(const ChatEntryInfo& other) const {
    return ChatEntryInfo::Equals(other) &&
           GetMilestone(*this) == GetMilestone(static_cast<const MileStoneChatEntry&>(other));
}
