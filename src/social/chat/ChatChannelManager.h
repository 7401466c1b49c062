#pragma once

#include "core/Singleton.h"
#include "engine/scene/SceneObject.h"

class ChatChannel;

enum class ChatChannelType { GLOBAL, FACTION, FACTION_FEUD };

/// Has the player's chats, and lets them join their channels as soon as he is logged in.
class ChatChannelManager : public Singleton<ChatChannelManager> {
public:
    using Make = Ref<ChatChannel> (*)(SceneObject& owner);
    static bool Register(ChatChannelType type, Make make);

    void OnCreate() override;
    void OnFirstFrame() override;

    ChatChannel& GetChannel(ChatChannelType type) const;

private:
    Routine JoinWhenLoggedIn();
    void HearAgain(const std::string& userId);

    std::map<ChatChannelType, Ref<ChatChannel>> channels;
};

/// `Channel` is the player's chat of that `ChatChannelType`.
#define CHAT_CHANNEL(type, Channel)                                                     \
    [[maybe_unused]] static const bool Channel##IsAChat = ChatChannelManager::Register( \
        ChatChannelType::type, [](SceneObject& owner) -> Ref<ChatChannel> { return owner.AddComponent<Channel>(); })
