#include "social/factions/FactionChatChannel.h"

#include "core/json/FieldReaders.h"
#include "core/params/MiscParams.h"
#include "engine/base/Guard.h"
#include "net/protocol/Channels.h"
#include "net/transport/Session.h"
#include "profile/StackCountManager.h"
#include "profile/account/SocialRecord.h"
#include "social/chat/ChatChannelManager.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/protocol/AllianceHelpChat.h"
#include "social/factions/protocol/FactionChatEntry.h"
#include "social/factions/protocol/MileStoneChatEntry.h"
#include "social/factions/protocol/TrainerBuildsChatEntry.h"

CHAT_CHANNEL(FACTION, FactionChatChannel);
SAVED_BADGE(Stack_AllianceChat);

void FactionChatChannel::Join() {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    if (!factions) return;
    factions->membershipChanged.Connect(this, &FactionChatChannel::FollowPlayer);
    factions->healRequestsChanged.Connect(this, &FactionChatChannel::ShowHealRequests);
    FollowPlayer();
}

void FactionChatChannel::FollowPlayer() {
    const AlliancePtr& faction = AllianceManager::Instance()->GetPlayerAlliance();
    if (!faction) return Unsubscribe();
    Subscribe(Channels::OfFaction(faction->ID));
    ShowHealRequests();
}

void FactionChatChannel::Unsubscribe() {
    ChatChannel::Unsubscribe();
    for (const StackCountType badge : {StackCountType::Stack_AllianceChat, StackCountType::Stack_AllianceHelp})
        StackCountManager::Instance()->MarkAsSeenThisSession(badge);
}

void FactionChatChannel::ShowHealRequests() {
    RemoveEntries(ChatEntryInfo::EType::AllianceHelp);
    const std::string& player = Session::Instance()->player.playerId;
    for (const HealRequest& request : AllianceManager::Instance()->GetHealRequests()) {
        Guarded(this, "Showing a call for help", [&] {
            const auto entry = std::make_shared<AllianceHelpChat>(request, player);
            // Requests know only the second, which several may share.
            while (!AddChatEntry(entry)) ++entry->timeToken;
        });
    }
    StackCountManager::Instance()->UpdateStackBubble(StackCountType::Stack_AllianceHelp);
    entriesChanged.Raise();
}

ChatChannel::Traits FactionChatChannel::GetTraits() const {
    return {MiscParams::RealtimeFactionChannelInitialPull(), MiscParams::RealtimeFactionChannelSubsequentPull(),
            StackCountType::Stack_AllianceChat, &SocialRecord::AllianceChatLastReceivedAt};
}

ChatChannel::Entry FactionChatChannel::MakeEntry(const JsonObject& message) const {
    using enum ChatEntryInfo::EType;
    const auto type = ParseEnum<ChatEntryInfo::EType>(QZUtils::LoadString(message, "Type", ""));
    if (type == TrainerBuilds_v2) return std::make_shared<TrainerBuildsChatEntry>();
    const bool isMilestone = type == MileStone_RosterSize || type == MileStone_PVE || type == MileStone_FC;
    return isMilestone ? Entry(std::make_shared<MileStoneChatEntry>()) : std::make_shared<FactionChatEntry>();
}

void FactionChatChannel::CountUnread(const ChatEntryInfo& entry) {
    using enum ChatEntryInfo::EType;
    if (entry.Type == Chat || entry.Type == System || entry.Type == Management) ChatChannel::CountUnread(entry);
}

bool FactionChatChannel::BeginsHistory(const JsonObject& message, const ChatEntryInfo& entry) const {
    const bool hasJoined = QZUtils::LoadString(message, "Message", "") == "!!FACTION_SYS_MES_JOINED";
    return entry.isUser && (entry.Type == ChatEntryInfo::EType::RequestAccepted || hasJoined);
}
