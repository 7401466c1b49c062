#include "social/chat/ChatChannelManager.h"

#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/text/CurrentTexts.h"
#include "engine/routines/Waits.h"
#include "net/protocol/Channels.h"
#include "net/transport/Session.h"
#include "profile/PlayerInfoScript.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/protocol/MileStoneChatEntry.h"
#include "social/chat/protocol/TrainerBuildsChatEntry.h"
#include "social/chat/tables/ChatChannelData.h"

COMPONENT(ChatChannelManager);

namespace {

/// All players of one language.
class GlobalChatChannel : public ChatChannel {
    Traits GetTraits() const override {
        return {MiscParams::RealtimeGlobalChannelInitialPull(), MiscParams::RealtimeGlobalChannelSubsequentPull(),
                StackCountType::stack_GlobalChat, &SocialRecord::ChatLastReceivedAt};
    }
};

/// The player's faction.
class FactionChatChannel : public ChatChannel {
    Traits GetTraits() const override {
        return {MiscParams::RealtimeFactionChannelInitialPull(), MiscParams::RealtimeFactionChannelSubsequentPull(),
                StackCountType::Stack_AllianceChat, &SocialRecord::AllianceChatLastReceivedAt};
    }

    Entry MakeEntry(const JsonObject& message) const override {
        using enum ChatEntryInfo::EType;
        const auto type = ParseEnum<ChatEntryInfo::EType>(QZUtils::LoadString(message, "Type", ""));
        if (type == TrainerBuilds_v2) return std::make_shared<TrainerBuildsChatEntry>();
        const bool isMilestone = type == MileStone_RosterSize || type == MileStone_PVE || type == MileStone_FC;
        return isMilestone ? std::make_shared<MileStoneChatEntry>() : std::make_shared<ChatEntryInfo>();
    }
};

/// The members of the faction who fight in its feud.
class FactionFeudChatChannel : public ChatChannel {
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
}

ChatChannel& ChatChannelManager::GetChannel(ChatChannelType type) const {
    return *channels[static_cast<size_t>(type)];
}

void ChatChannelManager::SubscribeToGlobalChat(int channelNumber) {
    GetChannel(ChatChannelType::GLOBAL)
        .Subscribe(ChatChannelDataManager::Instance().PickChannelName(GetEnumName(CurrentTexts::GetLanguage()),
                                                                      channelNumber));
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
