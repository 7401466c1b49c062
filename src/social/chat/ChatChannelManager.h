#pragma once

#include "core/Singleton.h"

class ChatChannel;

enum class ChatChannelType { GLOBAL, FACTION, FACTION_FEUD };

/// Has the player's chats, and joins that of all players of his language as soon as he is logged in.
class ChatChannelManager : public Singleton<ChatChannelManager> {
public:
    void OnCreate() override;
    void OnFirstFrame() override;

    ChatChannel& GetChannel(ChatChannelType type) const;
    /// Without such a number, a random one is picked.
    void SubscribeToGlobalChat(int channelNumber = 0);
    /// That of the feud only while there are feuds.
    void SubscribeToFactionChannels(const std::string& factionId);
    void UnsubscribeToFactionChannels();

private:
    Routine JoinWhenLoggedIn();

    std::array<Ref<ChatChannel>, 3> channels;
};
