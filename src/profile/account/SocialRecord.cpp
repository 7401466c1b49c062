#include "profile/account/SocialRecord.h"

#include "core/params/MiscParams.h"
#include "core/time/LastTime.h"
#include "core/time/ServerClock.h"
#include "profile/PlayerInfoScript.h"
#include "profile/StackCountManager.h"

namespace {

void MarkAsRead(StackCountType badge, int64_t& readTime) {
    StackCountManager::Instance()->MarkAsSeenThisSession(badge);
    readTime = QZUtils::EpochTime();
    PlayerInfoScript::SaveGR();
}

}  // namespace

void SocialRecord::BlockUser(const std::string& userId, std::string name) {
    if (!BlockedUsers.emplace(userId, std::move(name)).second) return;
    PlayerInfoScript::SaveGR();
    onBlockUser.Raise(userId);
}

// The id is copied because the caller may be holding the very key that is erased.
void SocialRecord::UnblockUser(std::string userId) {
    if (BlockedUsers.erase(userId) == 0) return;
    PlayerInfoScript::SaveGR();
    onUnblockUser.Raise(userId);
}

std::optional<std::string> SocialRecord::FindBlockedUserName(std::string_view userId) const {
    const auto found = BlockedUsers.find(userId);
    return found == BlockedUsers.end() ? std::nullopt : std::optional(found->second);
}

void SocialRecord::SaveJoinRequest(const std::string& factionId) {
    JoinRequestedFactions[factionId] = QZUtils::EpochTime();
    PlayerInfoScript::SaveGR();
}

bool SocialRecord::CanMakeNewRequest(std::string_view factionId) const {
    const auto request = JoinRequestedFactions.find(factionId);
    return request == JoinRequestedFactions.end() ||
           QZUtils::GetSecondsSince(request->second) >= int64_t{60} * MiscParams::FactionJoinRequestBlockMin();
}

void SocialRecord::ClearJoinRequest() {
    JoinRequestedFactions.clear();
    PlayerInfoScript::SaveGR();
}

void SocialRecord::ResetChatStackCounter() {
    MarkAsRead(StackCountType::stack_GlobalChat, ChatLastReceivedAt);
}

void SocialRecord::ResetAllianceChatStackCounter() {
    MarkAsRead(StackCountType::Stack_AllianceChat, AllianceChatLastReceivedAt);
}

void SocialRecord::ResetFactionFeudChatStackCounter() {
    MarkAsRead(StackCountType::stack_FactionFeudChat, FactionFeudChatLastReceivedAt);
}
