#pragma once

#include "core/Singleton.h"
#include "social/chat/IChat.h"

class ChatChannel;

enum class ChatChannelType { GLOBAL, FACTION, FACTION_FEUD };

/// Has the player's chats. It joins that of all players of his language as soon as he is logged in, and those of his
/// faction as long as he is in one.
class ChatChannelManager : public Singleton<ChatChannelManager>, public IChat {
public:
    void OnCreate() override;
    void OnFirstFrame() override;

    ChatChannel& GetChannel(ChatChannelType type) const;
    void SubscribeToGlobalChat();
    /// That of the feud only while there are feuds.
    void SubscribeToFactionChannels(const std::string& factionId);
    void UnsubscribeToFactionChannels();

    void PublishToFaction(const ChatEntryInfo& entry) override;
    int GetActiveHelpEntryCount() const override;

private:
    Routine JoinWhenLoggedIn();
    void FollowFaction();
    void HearAgain(const std::string& userId);

    std::array<Ref<ChatChannel>, 3> channels;
};
