// What other features ask of factions, and what the menus and reminders tell of them.

#include "social/factions/AllianceManager.h"
#include "core/json/FieldReaders.h"
#include "mail/notifications/IReminders.h"
#include "net/transport/QZServerOp.h"
#include "profile/StackCountManager.h"
#include "profile/account/PlayerSettings.h"
#include "profile/inventory/GRResourceData.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatChannelManager.h"
#include "social/factions/FactionActions.h"
#include "social/factions/PlayerContextualMenu.h"
#include "social/factions/tables/AllianceLogoData.h"
#include "social/factions/tables/FactionPermissionData.h"

namespace {

int CountCallsForHelp() {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    return factions ? std::ranges::count_if(factions->GetHealRequests(), AllianceManager::CanHelp) : 0;
}
BADGE(Stack_AllianceHelp, CountCallsForHelp);

int CountApplicants() {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    return factions ? factions->GetPendingJoinRequestCount() : 0;
}
BADGE(Stack_AllianceRequest, CountApplicants);

void RemindToShareHearts(IReminders& reminders) {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    if (!factions || !factions->GetPlayerAlliance() || !GRResourceData::Current().IsHealthPackBankMax()) return;
    reminders.Add(IReminders::day, DisableNotificationType::NoHealthShare, "!!LOCAL_NO_HEALTH_SHARE_1");
    reminders.Add(2 * IReminders::day, DisableNotificationType::NoHealthShare, "!!LOCAL_NO_HEALTH_SHARE_2");
}
REMINDERS(RemindToShareHearts);

}  // namespace

void AllianceManager::ShowPlayerProfile(std::string_view userId) {
    PlayerContextualMenu::ShowPlayerProfile(std::string(userId));
}

void AllianceManager::ShowPlayerMenu(SceneObject& there, const std::string& userId,
                                     const std::vector<NewButtonContext>& ownEntries) {
    PlayerContextualMenu::Show(there, userId, ownEntries);
}

void AllianceManager::OpenFactionDetails(std::string_view factionId) {
    PlayerContextualMenu::ShowFaction(std::string(factionId));
}

std::string AllianceManager::GetPlayerAllianceID() const {
    return playerAlliance ? playerAlliance->ID : "";
}

std::string AllianceManager::GetPlayerAllianceName() const {
    return playerAlliance ? playerAlliance->Name : "";
}

std::string AllianceManager::GetPlayerAllianceSymbol() const {
    return playerAlliance ? playerAlliance->Symbol : "";
}

std::string AllianceManager::GetLogoPath(std::string_view symbol) const {
    return AllianceLogoDataManager::Instance().GetPicture(symbol);
}

void AllianceManager::LoadPlayerPart(const JsonObject& part) {
    const auto applied = QZUtils::TryLoadList<std::string>(part, "pending_apply_syndicate_ids");
    if (!applied) return;
    SetApplications(*applied);
    // Whoever turns the player away is named to him.
    if (!applied->empty()) MakeOp(GetOtherAlliancesRequest{*applied})->ExecuteQuietly();
}

int AllianceManager::GetPendingJoinRequestCount() const {
    return GetPermissions().MemberAccept ? static_cast<int>(playerAlliance->PendingJoinUserIds.size()) : 0;
}

void AllianceManager::PublishToFaction(const ChatEntryInfo& entry) {
    if (const Ref<ChatChannelManager> chats = ChatChannelManager::Instance())
        chats->GetChannel(ChatChannelType::FACTION).Publish(entry, {});
}

bool AllianceManager::HasPendingHealRequest(std::string_view wrestlerId) const {
    return std::ranges::count(GetOwnHealRequests(), wrestlerId, &HealRequest::wrestlerId) > 0;
}

void AllianceManager::SendHealRequest(std::string_view wrestlerId, Completion sent) {
    FactionActions::SendHealRequest(std::string(wrestlerId), sent);
}

void AllianceManager::UpdateHealRequestData() {
    MakeOp(GetHealRequestDataRequest())->ExecuteQuietly();
}
