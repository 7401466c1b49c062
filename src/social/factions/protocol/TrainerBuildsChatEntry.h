#pragma once

#include "social/chat/protocol/ChatEntryInfo.h"

class WrestlerItem;

/// A wrestler's trainers, shared in the faction chat. `Message` holds "<form id>:<talent>," for each of them.
class TrainerBuildsChatEntry : public ChatEntryInfo {
public:
    /// The form id of the trainee.
    std::string SSID;

    TrainerBuildsChatEntry() { Type = EType::TrainerBuilds_v2; }
    /// The sender is left for the caller to fill in.
    explicit TrainerBuildsChatEntry(const WrestlerItem& trainee);

    void Deserialize(const JsonObject& message, std::string_view readerId) override;
    bool Equals(const ChatEntryInfo& other) const override;
    JsonObject ToJson() const override;
};
