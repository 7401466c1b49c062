#include "social/chat/ChatChannelManager.h"

#include "engine/routines/Waits.h"
#include "profile/PlayerInfoScript.h"
#include "social/chat/ChatChannel.h"

COMPONENT(ChatChannelManager);

namespace {

std::map<ChatChannelType, ChatChannelManager::Make>& GetKinds() {
    static std::map<ChatChannelType, ChatChannelManager::Make> kinds;
    return kinds;
}

}  // namespace

bool ChatChannelManager::Register(ChatChannelType type, Make make) {
    return GetKinds().emplace(type, make).second;
}

void ChatChannelManager::OnCreate() {
    Singleton::OnCreate();
    for (const auto& [type, make] : GetKinds()) channels[type] = make(GetObject());
}

void ChatChannelManager::OnFirstFrame() {
    StartRoutine(JoinWhenLoggedIn());
}

Routine ChatChannelManager::JoinWhenLoggedIn() {
    while (!PlayerInfoScript::Instance() || !GRPlayerData::Current().PlayerDataLoaded) co_await NextFrame();
    GRPlayerData::Current().Social.onUnblockUser.Connect(this, &ChatChannelManager::HearAgain);
    for (const auto& [type, channel] : channels) channel->Join();
}

// The server knows from the save whom the player has blocked.
void ChatChannelManager::HearAgain(const std::string& /*userId*/) {
    PlayerInfoScript::SaveGR(Completion(this, [this](Outcome) {
        for (const auto& [type, channel] : channels) channel->FillGaps();
    }));
}

ChatChannel& ChatChannelManager::GetChannel(ChatChannelType type) const {
    return *channels.at(type);
}
