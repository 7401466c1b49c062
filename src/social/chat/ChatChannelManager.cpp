#include "social/chat/ChatChannelManager.h"

#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/text/CurrentTexts.h"
#include "engine/routines/Waits.h"
#include "net/protocol/Channels.h"
#include "net/transport/JVServer.h"
#include "profile/PlayerInfoScript.h"
#include "social/chat/tables/ChatChannelData.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionChatChannel.h"

COMPONENT(ChatChannelManager);

namespace {

/// All players of one language.
class GlobalChatChannel : public ChatChannel {
    Traits GetTraits() const override {
        return {MiscParams::RealtimeGlobalChannelInitialPull(), MiscParams::RealtimeGlobalChannelSubsequentPull(),
                StackCountType::stack_GlobalChat, &SocialRecord::ChatLastReceivedAt};
    }
};

/// The members of the faction who fight in its feud.
class FactionFeudChatChannel : public ChatChannel {
    void Unsubscribe() override {
        if (!GetChannelName().empty()) GRPlayerData::Current().Social.ResetFactionFeudChatStackCounter();
        ChatChannel::Unsubscribe();
    }

    Traits GetTraits() const override {
        return {MiscParams::RealtimeFactionFeudChannelInitialPull(),
                MiscParams::RealtimeFactionFeudChannelSubsequentPull(), StackCountType::stack_FactionFeudChat,
                &SocialRecord::FactionFeudChatLastReceivedAt};
    }
};

}  // namespace

void ChatChannelManager::OnCreate() {
    Singleton::OnCreate();
    channels = {GetObject().AddComponent<GlobalChatChannel>(), GetObject().AddComponent<FactionChatChannel>(),
                GetObject().AddComponent<FactionFeudChatChannel>()};
}

void ChatChannelManager::OnFirstFrame() {
    StartRoutine(JoinWhenLoggedIn());
}

Routine ChatChannelManager::JoinWhenLoggedIn() {
    while (!PlayerInfoScript::Instance() || !GRPlayerData::Current().PlayerDataLoaded) co_await NextFrame();
    SubscribeToGlobalChat();
    GRPlayerData::Current().Social.onUnblockUser.Connect(this, &ChatChannelManager::HearAgain);

    const Ref<AllianceManager> factions = AllianceManager::Instance();
    if (!factions) co_return;
    factions->membershipChanged.Connect(this, &ChatChannelManager::FollowFaction);
    factions->helpChanged.Connect(GetComponent<FactionChatChannel>().Get(), &FactionChatChannel::ShowHelpRequests);
    FollowFaction();
}

// The server knows from the save whom the player has blocked.
void ChatChannelManager::HearAgain(const std::string& /*userId*/) {
    PlayerInfoScript::SaveGR(Completion(this, [this](Outcome) {
        for (const Ref<ChatChannel> channel : channels) channel->FillGaps();
    }));
}

void ChatChannelManager::FollowFaction() {
    const AlliancePtr& faction = AllianceManager::Instance()->GetPlayerAlliance();
    if (!faction) return UnsubscribeToFactionChannels();
    SubscribeToFactionChannels(faction->ID);
    GetComponent<FactionChatChannel>()->ShowHelpRequests();
}

void ChatChannelManager::PublishToFaction(const ChatEntryInfo& entry) {
    GetChannel(ChatChannelType::FACTION).Publish(entry, {});
}

int ChatChannelManager::GetActiveHelpEntryCount() const {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    return factions ? std::ranges::count_if(factions->GetHelpRequests(), AllianceManager::CanHelp) : 0;
}

ChatChannel& ChatChannelManager::GetChannel(ChatChannelType type) const {
    return *channels[static_cast<size_t>(type)];
}

void ChatChannelManager::SubscribeToGlobalChat() {
    const std::string name =
        ChatChannelDataManager::Instance().PickChannelName(GetEnumName(CurrentTexts::GetLanguage()));
    const auto subscribe = [this, name](bool, const JsonObject&) {
        GetChannel(ChatChannelType::GLOBAL).Subscribe(name);
    };
    if (!FeatureSwitches::Realtime_Access_Manager_Active()) return subscribe(true, {});
    JVServer::UpdateChat(name.substr(name.find('_') + 1), Callback<bool, const JsonObject&>(this, subscribe))
        ->Execute();
}

void ChatChannelManager::SubscribeToFactionChannels(const std::string& factionId) {
    GetChannel(ChatChannelType::FACTION).Subscribe(Channels::OfFaction(factionId));
    if (FeatureSwitches::FactionWars_r14_Active())
        GetChannel(ChatChannelType::FACTION_FEUD).Subscribe(Channels::OfFeud(factionId));
}

void ChatChannelManager::UnsubscribeToFactionChannels() {
    GetChannel(ChatChannelType::FACTION).Unsubscribe();
    GetChannel(ChatChannelType::FACTION_FEUD).Unsubscribe();
}
