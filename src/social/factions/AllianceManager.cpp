#include "social/factions/AllianceManager.h"

#include "core/events/GlobalEvent.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "modes/events/IAchievements.h"
#include "net/api/MessageHandlers.h"
#include "net/api/StateRequests.h"
#include "profile/PlayerInfoScript.h"
#include "profile/StackCountManager.h"
#include "profile/inventory/FreshNews.h"
#include "social/factions/FactionEvents.h"
#include "social/factions/FactionNews.h"
#include "social/factions/LoadForMembers.h"
#include "social/factions/tables/FactionPerkData.h"
#include "social/factions/tables/FactionPermissionData.h"
#include "ui/framework/overlays/ToastController.h"

GAME_FEATURE(AllianceManager);

namespace {

void OnPlayerAlliance(const PlayerAllianceMessage& message) {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    if (factions && FreshNews::IsFresh(message.type)) factions->SetPlayerAlliance(message);
}
MESSAGE_HANDLER(OnPlayerAlliance);

void OnAlliance(const AllianceMessage& message) {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    if (factions && message.record) factions->Remember(*message.record);
}
MESSAGE_HANDLER(OnAlliance);

void OnAlliances(const AlliancesMessage& message) {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    if (!factions) return;
    for (const FactionRecord& record : message.records) factions->Remember(record);
}
MESSAGE_HANDLER(OnAlliances);

void OnAlliancesByName(const AlliancesByNameMessage& message) {
    OnAlliances(message);
}
MESSAGE_HANDLER(OnAlliancesByName);

void OnOtherAlliances(const OtherAlliancesMessage& message) {
    OnAlliances(message);
}
MESSAGE_HANDLER(OnOtherAlliances);

void OnPlayerProfile(const PlayerProfileByIdMessage& message) {
    if (const Ref<AllianceManager> factions = AllianceManager::Instance()) factions->Remember(message.player);
}
MESSAGE_HANDLER(OnPlayerProfile);

/// The save keeps how many hearts the player's requests have brought so far. Home tells of those that came while he was
/// away.
void CountHearts(const std::vector<HealRequest>& ownRequests) {
    int hearts = 0;
    for (const HealRequest& request : ownRequests) hearts += static_cast<int>(request.helperIds.size());
    const int before = std::exchange(GRPlayerData::Current().Social.HeartLastCount, hearts);
    if (hearts == before) return;
    if (PlayerInfoScript::IsReady()) return PlayerInfoScript::SaveGR();
    GRResourceData::Current().DonatedHeartCount += std::max(hearts - before, 0);
}

/// Some servers tell nothing of the others' requests here, and of the player's own only for whom they are.
std::vector<HealRequest> CompleteRequests(const HealRequestsMessage& message, std::vector<HealRequest> known) {
    if (message.requests) return *message.requests;
    if (!message.own) return known;
    constexpr int64_t oneDay = 24 * 60 * 60;
    const std::string player = GRPlayerData::Current().ID;
    std::erase_if(known, [&](const HealRequest& request) { return request.userId == player; });
    for (HealRequest request : *message.own) {
        request.userId = player;
        if (request.timeExpire == 0) request.timeExpire = QZUtils::EpochTime() + oneDay;
        known.push_back(std::move(request));
    }
    return known;
}

void OnHealRequests(const HealRequestsMessage& message) {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    if (!factions || !FreshNews::IsFresh(message.type)) return;
    if (message.own) CountHearts(*message.own);
    factions->SetHealRequests(CompleteRequests(message, factions->GetHealRequests()));
}
MESSAGE_HANDLER(OnHealRequests);
STATE_REQUEST(GetHealRequestDataRequest);

/// Nobody asks twice at a time for the same wrestler.
bool AreForTheSame(const HealRequest& one, const HealRequest& other) {
    return one.userId == other.userId && one.wrestlerId == other.wrestlerId;
}

/// Some servers tell of the others' calls for help one by one, and again with the history of the chat.
void OnHealRequested(const HealRequestedMessage& message) {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    const HealRequest& call = message.request;
    if (!factions || call.userId == GRPlayerData::Current().ID || call.timeExpire <= QZUtils::EpochTime()) return;
    std::vector<HealRequest> requests = factions->GetHealRequests();
    const auto isSame = [&](const HealRequest& each) { return AreForTheSame(each, call); };
    std::erase_if(requests,
                  [&](const auto& each) { return isSame(each) && each.timeSubmission < call.timeSubmission; });
    if (std::ranges::any_of(requests, isSame)) return;
    requests.push_back(call);
    factions->SetHealRequests(std::move(requests));
}
MESSAGE_HANDLER(OnHealRequested);

/// Some servers tell little more than whom the player has helped.
void OnHelpGiven(const AcceptHealRequestRequest::Reply& message) {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    if (!factions) return;
    const std::string player = GRPlayerData::Current().ID;
    std::vector<HealRequest> requests = factions->GetHealRequests();
    for (HealRequest& request : requests) {
        if (AreForTheSame(request, message.request) && !request.WasHelpedBy(player))
            request.helperIds.push_back(player);
    }
    factions->SetHealRequests(std::move(requests));
}
MESSAGE_HANDLER(OnHelpGiven);

void OnApplicationApproved(const ApplicationApprovedMessage& message) {
    ToastController::ShowNews(FillText("!!FACTION_JOIN_REQUEST_ACCEPTED", {{"faction", message.factionName}}));
}
MESSAGE_HANDLER(OnApplicationApproved);

void OnApplicationRejected(const ApplicationRejectedMessage& message) {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    if (!factions) return;
    // Some servers do not name the faction. It is the one that is missing by now.
    std::string name = message.factionName;
    for (const std::string& id : factions->GetApplications()) {
        const AlliancePtr faction = factions->FindAllianceData(id);
        if (name.empty() && faction && std::ranges::count(message.applications, id) == 0) name = faction->Name;
    }
    factions->SetApplications(message.applications);
    ToastController::ShowNews(FillText("!!FACTION_JOIN_REQUEST_REJECTED", {{"faction", name}}));
}
MESSAGE_HANDLER(OnApplicationRejected);

void OnMemberRemoved(const MemberRemovedMessage& message) {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    if (!factions || !message.wasKicked || message.userId != GRPlayerData::Current().ID) return;
    Analytics::TrackAllianceDataV2("Kick Out", {}, factions->FindAllianceData(message.factionId).get());
    factions->StartRoutine(FactionNews::TellOfKick(message.factionName));
}
MESSAGE_HANDLER(OnMemberRemoved);

/// Somebody may have let the player in while he was away. Founding a faction is reported as such.
void ReportJoining(const AllianceData& faction) {
    GRPlayerData& player = GRPlayerData::Current();
    const bool wasApplicant = player.Social.JoinRequestedFactions.erase(faction.ID) > 0;
    if (wasApplicant || (PlayerInfoScript::IsReady() && faction.Owner != player.ID))
        Analytics::TrackAllianceDataV2("Join");
}

}  // namespace

void AllianceManager::OnEnable() {
    GameFeature::OnEnable();
    StartRoutine(ReportPresence());
}

std::vector<GameFeature::LoadStep> AllianceManager::GetServerLoadSteps() {
    return {[](Completion done) { MakeOp(GetPlayerAllianceRequest(), done)->Execute(); },
            LoadForMembers<GetHealRequestDataRequest>()};
}

Routine AllianceManager::ReportPresence() {
    constexpr float secondsBetweenReports = 180;
    while (true) {
        while (!PlayerInfoScript::IsReady()) co_await NextFrame();
        MakeOp(UpdateLastOnlineRequest())->ExecuteQuietly();
        co_await RealSeconds(secondsBetweenReports);
        if (playerAlliance || !applications.empty()) RefreshPlayerAlliance();
    }
}

void AllianceManager::RefreshPlayerAlliance() {
    if (refresh && refresh->IsPending()) return;
    refresh = MakeOp(GetPlayerAllianceRequest());
    refresh->ExecuteQuietly();
}

AllianceUserPtr AllianceManager::GetPlayerData() const {
    return playerAlliance ? GetAllianceUserData(GRPlayerData::Current().ID) : nullptr;
}

AlliancePtr AllianceManager::FindAllianceData(std::string_view factionId) const {
    const auto found = factions.find(factionId);
    return found == factions.end() ? nullptr : found->second;
}

AllianceUserPtr AllianceManager::GetAllianceUserData(std::string_view userId) const {
    const auto found = users.find(userId);
    return found == users.end() ? nullptr : found->second;
}

std::vector<AllianceUserPtr> AllianceManager::FindUsers(const std::vector<std::string>& userIds) const {
    std::vector<AllianceUserPtr> found;
    for (const std::string& id : userIds) {
        if (AllianceUserPtr user = GetAllianceUserData(id)) found.push_back(std::move(user));
    }
    return found;
}

std::vector<AllianceUserPtr> AllianceManager::GetMembers(const AllianceData& faction) const {
    return FindUsers(faction.MemberIds);
}

std::vector<AllianceUserPtr> AllianceManager::GetApplicants() const {
    return playerAlliance ? FindUsers(playerAlliance->PendingJoinUserIds) : std::vector<AllianceUserPtr>();
}

int AllianceManager::GetOnlineMemberCount(const AllianceData& faction) const {
    return static_cast<int>(
        std::ranges::count_if(GetMembers(faction), [](const AllianceUserPtr& member) { return member->IsOnline(); }));
}

bool AllianceManager::IsPendingApplication(std::string_view factionId) const {
    return std::ranges::count(applications, factionId) > 0;
}

const FactionPermissionData& AllianceManager::GetPermissions() const {
    static const FactionPermissionData nothing;
    const AllianceUserPtr player = GetPlayerData();
    const FactionPermissionData* role =
        player ? FactionPermissionsDataManager::Instance().GetData(player->Role, AllowNull) : nullptr;
    return role ? *role : nothing;
}

bool AllianceManager::Outranks(const AllianceUserData& member) const {
    const AllianceUserPtr player = GetPlayerData();
    return player && playerAlliance->HasMember(member.Id) && player->GetRank() < member.GetRank();
}

bool AllianceManager::CanHelp(const HealRequest& request) {
    const std::string player = GRPlayerData::Current().ID;
    return request.userId != player && !request.IsComplete() && !request.WasHelpedBy(player) &&
           request.timeExpire > QZUtils::EpochTime() && !GRPlayerData::Current().Social.IsUserBlocked(request.userId);
}

void AllianceManager::CleanupAllianceUserData() {
    constexpr size_t mostStrangers = 2000;
    if (users.size() <= mostStrangers) return;
    std::erase_if(factions, [&](const auto& entry) { return entry.second != playerAlliance; });
    std::erase_if(users, [&](const auto& entry) {
        return !playerAlliance || (!playerAlliance->HasMember(entry.first) &&
                                   std::ranges::count(playerAlliance->PendingJoinUserIds, entry.first) == 0);
    });
}

AllianceUserPtr AllianceManager::Remember(AllianceUserData user) {
    // Some servers tell little more than names.
    if (user.Id == GRPlayerData::Current().ID && user.RosterCount == 0) {
        user.PlayerLevel = GRPlayerData::Current().currentLevel;
        user.SetRoster(GRResourceData::Current());
    }
    AllianceUserPtr& record = users[user.Id];
    if (!record) record = std::make_shared<AllianceUserData>();
    *record = std::move(user);
    return record;
}

// Not every server counts the members, lists their ids, or tells for how many there is room.
AlliancePtr AllianceManager::Remember(FactionRecord record) {
    const bool listsMembers = !record.faction.MemberIds.empty();
    for (AllianceUserData& player : record.players) {
        // Only somebody's profile tells how he stands in the tournament.
        if (const AllianceUserPtr known = GetAllianceUserData(player.Id)) {
            player.PVPFame = known->PVPFame;
            player.PVPNotoriety = known->PVPNotoriety;
            player.PVPHighestNotoriety = known->PVPHighestNotoriety;
            player.PVPLeagueID = known->PVPLeagueID;
        }
        const bool asksToJoin = std::ranges::count(record.faction.PendingJoinUserIds, player.Id) > 0;
        if (!listsMembers && !asksToJoin) record.faction.MemberIds.push_back(player.Id);
        if (record.faction.HasMember(player.Id)) player.AllianceID = record.faction.ID;
        Remember(std::move(player));
    }
    AlliancePtr& faction = factions[record.faction.ID];
    if (!faction) faction = std::make_shared<AllianceData>();
    *faction = std::move(record.faction);
    if (faction->MemberCount == 0) faction->MemberCount = static_cast<int>(faction->MemberIds.size());
    const FactionPerkDataItem* level = FactionPerksDataManager::Instance().GetLevel(faction->Level);
    if (faction->MaxMemberCount == 0 && level) faction->MaxMemberCount = level->MemberLimit;
    // The cast speaks in text keys.
    faction->Description = QelLocalization::Get(faction->Description);
    faction->Headline = QelLocalization::Get(faction->Headline);
    for (auto& [userId, text] : faction->ApplicationTexts) text = QelLocalization::Get(text);
    return faction;
}

void AllianceManager::SetPlayerAlliance(PlayerAllianceMessage message) {
    const AlliancePtr previous = playerAlliance;
    const int previousRank = previous && GetPlayerData() ? GetPlayerData()->GetRank() : 0;
    const AllianceData before = previous ? *previous : AllianceData();

    playerAlliance = message.record.faction.IsReal() ? Remember(std::move(message.record)) : nullptr;
    if (message.applications) applications = std::move(*message.applications);
    if (playerAlliance) WithdrawApplications();
    Analytics::SetFactionProperties();
    if (playerAlliance) playerAlliance == previous ? TellOfNews(previousRank, before) : ReportJoining(*playerAlliance);

    changed.Raise();
    StackCountManager::Instance()->UpdateStackBubble(StackCountType::Stack_AllianceRequest);
    if (playerAlliance == previous) return;
    // The calls for help were those of the former faction.
    SetHealRequests({});
    if (playerAlliance && PlayerInfoScript::IsReady()) {
        UpdateHealRequestData();
        Neighbour<IAchievements>().SetAchievement(AchievementConditionType::Join_Alliance, 1);
    }
    membershipChanged.Raise();
    StartRoutine(FactionNews::FollowMembership());
}

void AllianceManager::SetApplications(std::vector<std::string> factionIds) {
    applications = std::move(factionIds);
    changed.Raise();
}

void AllianceManager::AddApplication(const std::string& factionId) {
    if (IsPendingApplication(factionId)) return;
    applications.push_back(factionId);
    changed.Raise();
}

// Our server has done so already.
void AllianceManager::WithdrawApplications() {
    for (const std::string& factionId : std::exchange(applications, {}))
        MakeOp(RevokeApplicationRequest{factionId})->ExecuteQuietly();
}

void AllianceManager::TellOfNews(int previousRank, const AllianceData& before) const {
    const AllianceUserPtr player = GetPlayerData();
    const int rank = player ? player->GetRank() : previousRank;
    if (playerAlliance->Level > before.Level) Analytics::TrackAllianceDataV2("level_up");
    if (rank != previousRank) {
        Analytics::TrackAllianceDataV2("Assign Rank");
        const char* news = rank < previousRank ? "!!FACTION_TOAST_PROMOTED" : "!!FACTION_TOAST_DEMOTED";
        ToastController::ShowNews(FillText(news, {{"role", player->GetRoleName()}}));
    }
    if (GetPermissions().MemberAccept && playerAlliance->PendingJoinUserIds.size() > before.PendingJoinUserIds.size())
        ToastController::ShowNews(QelLocalization::Get("!!FACTION_JOIN_REQUEST_RECEIVED"));
}

std::vector<HealRequest> AllianceManager::GetOwnHealRequests() const {
    std::vector<HealRequest> own;
    std::ranges::copy_if(healRequests, std::back_inserter(own), [](const HealRequest& request) {
        return request.userId == GRPlayerData::Current().ID && request.timeExpire > QZUtils::EpochTime();
    });
    return own;
}

// Whoever is helped hears of it at once, wherever he is.
void AllianceManager::SetHealRequests(std::vector<HealRequest> requests) {
    for (const HealRequest& request : GetOwnHealRequests()) {
        const auto isSame = [&](const HealRequest& each) {
            return each.userId == request.userId && each.timeSubmission == request.timeSubmission &&
                   each.wrestlerId == request.wrestlerId;
        };
        const auto now = std::ranges::find_if(requests, isSame);
        if (PlayerInfoScript::IsReady() && now != requests.end() && now->helperIds.size() > request.helperIds.size()) {
            ToastController::ShowAllianceHelpReceived();
            GlobalEvent::Invoke("HEART_DONATION_SHOW");
        }
    }
    healRequests = std::move(requests);
    healRequestsChanged.Raise();
}
