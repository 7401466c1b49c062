#pragma once

#include "social/chat/protocol/ChatEntryInfo.h"

/// A member of the faction has reached something: a size of his roster, a chapter of the campaign, or a score in fight
/// cards. `Message` is the key of the text that tells it.
class MileStoneChatEntry : public ChatEntryInfo {
public:
    /// The id of the form whose portrait stands beside the text.
    std::string SSID;
    /// The forms of the opponents and of the player's own wrestlers.
    std::vector<std::string> SSIDs;
    std::vector<std::string> SSIDs_Player;
    std::string TextureName;
    std::string EventName;
    std::string LevelName;
    int Score = 0;
    int RosterSize = 0;

    void Deserialize(const JsonObject& message, std::string_view readerId) override;
    bool Equals(const ChatEntryInfo& other) const override;
    JsonObject ToJson() const override;
};
