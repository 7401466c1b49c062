#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/json/Json.h"
#include "engine/base/Event.h"

/// The player's dealings with other players: blocks, join requests, what was read in the chats, and heal help.
/// Times are Unix seconds. Each operation that changes something saves the profile.
struct SocialRecord {
    /// The name that each had when it was blocked, by user id.
    std::map<std::string, std::string, std::less<>> BlockedUsers;
    Event<const std::string&> onBlockUser;
    Event<const std::string&> onUnblockUser;
    /// The time of the player's request, by faction id.
    std::map<std::string, int64_t, std::less<>> JoinRequestedFactions;

    /// The time of the newest message that was counted or read in the global, the faction and the feud chat.
    int64_t ChatLastReceivedAt = 0;
    int64_t AllianceChatLastReceivedAt = 0;
    int64_t FactionFeudChatLastReceivedAt = 0;
    uint64_t MultiplayerBroadcastTimeLast = 0;
    int64_t TrainerBuildShared = 0;

    int64_t SharedHealthAt = -1;
    /// The time of the newest donation that was counted, and its place among those of the same second.
    int64_t HeartLastCountedAt = 0;
    int HeartLastCount = 0;

    /// Which of the feuds' presentations the player has seen: for each save key, the flags by brawl or feud id.
    JsonObject feudSeenFlags;

    void BlockUser(const std::string& userId, std::string name);
    void UnblockUser(std::string userId);
    bool IsUserBlocked(std::string_view userId) const { return BlockedUsers.contains(userId); }
    std::optional<std::string> FindBlockedUserName(std::string_view userId) const;

    void SaveJoinRequest(const std::string& factionId);
    bool CanMakeNewRequest(std::string_view factionId) const;
    void ClearJoinRequest();

    /// Each marks one chat as read.
    void ResetChatStackCounter();
    void ResetAllianceChatStackCounter();
    void ResetFactionFeudChatStackCounter();
};
