#include "core/gates/FeatureSwitches.h"
#include "core/json/FieldReaders.h"
#include "core/params/MiscParams.h"
#include "net/protocol/Channels.h"
#include "profile/StackCountManager.h"
#include "profile/account/GRPlayerData.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatChannelManager.h"
#include "social/factions/AllianceManager.h"
#include "social/feud/FeudClockNotice.h"

namespace {

/// The members of the faction who fight in its feud. There is none while there are no feuds.
class FactionFeudChatChannel : public RoomChannel<ChatRoom::Feud> {
    void Join() override {
        const Ref<AllianceManager> factions = AllianceManager::Instance();
        if (!factions) return;
        factions->membershipChanged.Connect(this, &FactionFeudChatChannel::FollowPlayer);
        FollowPlayer();
    }

    void FollowPlayer() {
        const AlliancePtr& faction = AllianceManager::Instance()->GetPlayerAlliance();
        faction&& FeatureSwitches::FactionWars_r14_Active() ? Subscribe(Channels::OfFeud(faction->ID)) : Unsubscribe();
    }

    void Unsubscribe() override {
        if (!GetChannelName().empty()) GRPlayerData::Current().Social.ResetFactionFeudChatStackCounter();
        ChatChannel::Unsubscribe();
    }

    Entry MakeEntry(const JsonObject& message) const override {
        using enum ChatEntryInfo::EType;
        const auto type = ParseEnum<ChatEntryInfo::EType>(QZUtils::LoadString(message, "Type", ""));
        const bool namesTime = type == FactionFeud_Starting || type == FactionFeud_Ending;
        return namesTime ? std::make_shared<FeudClockNotice>() : ChatChannel::MakeEntry(message);
    }

    void CountUnread(const ChatEntryInfo& entry) override {
        using enum ChatEntryInfo::EType;
        if (entry.Type == Chat || entry.Type == FactionFeud_Chat) ChatChannel::CountUnread(entry);
    }

    Traits GetTraits() const override {
        return {MiscParams::RealtimeFactionFeudChannelInitialPull(),
                MiscParams::RealtimeFactionFeudChannelSubsequentPull(), StackCountType::stack_FactionFeudChat,
                &SocialRecord::FactionFeudChatLastReceivedAt};
    }
};

CHAT_CHANNEL(FACTION_FEUD, FactionFeudChatChannel);
SAVED_BADGE(stack_FactionFeudChat);

}  // namespace
