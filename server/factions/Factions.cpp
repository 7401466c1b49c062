#include "server/factions/Factions.h"

#include "core/params/MiscParams.h"
#include "core/text/PlayerText.h"
#include "core/time/ServerClock.h"
#include "core/util/Guid.h"
#include "server/factions/CastFactions.h"
#include "server/factions/FactionChat.h"
#include "server/factions/FactionProfiles.h"
#include "server/factions/HealRequests.h"
#include "server/frame/Handlers.h"
#include "server/mail/Mailbox.h"
#include "server/players/People.h"
#include "social/factions/tables/FactionPerkData.h"
#include "social/factions/tables/FactionPermissionData.h"

// For the search; the rest of a faction is a record of `Call::State`.
SCHEMA(R"(
    CREATE TABLE IF NOT EXISTS factions (
        id TEXT PRIMARY KEY, name TEXT NOT NULL UNIQUE COLLATE NOCASE, admits INTEGER NOT NULL))");

namespace {

const FactionPermissionsDataManager& FactionRoleTable() {
    return FactionPermissionsDataManager::Instance();
}

}  // namespace

Factions& Factions::Of(Call& call) {
    return call.Use<Factions>();
}

Factions::Factions(Call& call) : call(call) {
    if (!call.HasPlayerAsked()) return;
    AllianceUserData& profile = GetMember(call.playerId).profile;
    FactionProfiles::Refresh(call, profile);
    profile.LastOnline = QZUtils::EpochTimeMillis();
}

StoredFaction* Factions::Find(const std::string& factionId) {
    if (factionId.empty()) return nullptr;
    StoredFaction& faction = call.State<StoredFaction>(factionId);
    return faction.data.ID.empty() ? nullptr : &faction;
}

std::vector<StoredFaction*> Factions::FindAll() {
    std::vector<StoredFaction*> all;
    for (const Database::Row& row : call.db.Run("SELECT id FROM factions")) all.push_back(Find(row[0]));
    return all;
}

StoredFaction* Factions::FindOf(const std::string& playerId) {
    return Find(GetMember(playerId).profile.AllianceID);
}

StoredMember& Factions::GetMember(const std::string& playerId) {
    StoredMember& member = call.State<StoredMember>(playerId);
    member.profile.Id = playerId;
    if (const CastMember* castMember = Cast::Instance().GetData(playerId, AllowNull))
        member.profile.Name = castMember->Name;
    return member;
}

StoredFaction& Factions::RequireOwn(bool FactionPermissionData::*right) {
    StoredFaction* faction = FindOf(call.playerId);
    if (!faction) Refuse(ErrorCode::HasNoFaction);
    const FactionPermissionData* role = FactionRoleTable().GetData(GetMember(call.playerId).profile.Role, AllowNull);
    if (right && (!role || !(role->*right))) Refuse(ErrorCode::RoleForbidsIt);
    return *faction;
}

StoredFaction& Factions::Found(const std::string& founderId, AllianceData data) {
    const auto isSame = [&](const Database::Row& row) { return PlayerText::AreSameName(row[0], data.Name); };
    if (std::ranges::any_of(call.db.Run("SELECT name FROM factions"), isSame)) Refuse(ErrorCode::FactionNameIsTaken);
    if (data.ID.empty()) data.ID = NewGuid();
    call.db.Run("INSERT INTO factions VALUES (?, ?, 0)", {data.ID, data.Name});
    StoredFaction& faction = call.State<StoredFaction>(data.ID);
    faction.data = std::move(data);
    faction.data.Owner = founderId;
    Add(faction, founderId, FactionRoles::Leader);
    return faction;
}

void Factions::Add(StoredFaction& faction, const std::string& playerId, const std::string& role) {
    if (IsFull(faction)) Refuse(ErrorCode::FactionIsFull);
    StoredMember& member = GetMember(playerId);
    for (const auto& [factionId, time] : std::map(member.applications)) EndApplication(*Find(factionId), playerId);
    member.profile.AllianceID = faction.data.ID;
    faction.data.MemberIds.push_back(playerId);
    std::ranges::move(std::exchange(member.help, {}), std::back_inserter(faction.help));
    SetRole(faction, playerId, role);
    TellOthers(faction, MemberAddedMessage{FactionProfiles::Describe(call, member.profile),
                                           Describe(faction, false).faction.Power});
}

void Factions::Apply(StoredFaction& faction, const std::string& playerId, const std::string& message) {
    StoredMember& member = GetMember(playerId);
    faction.data.ApplicationTexts[playerId] = message;
    changedPlayers.insert(playerId);
    MarkChanged(faction);
    // Whoever asks again only changes his words.
    if (!member.applications.emplace(faction.data.ID, QZUtils::EpochTime()).second) return;
    faction.data.PendingJoinUserIds.push_back(playerId);
    TellOthers(faction, ApplicantsMessage{{FactionProfiles::Describe(call, member.profile)}});
    FactionChat::Post(call, faction, ChatEntryInfo::EType::Request, message, member.profile);
}

void Factions::EndApplication(StoredFaction& faction, const std::string& playerId) {
    GetMember(playerId).applications.erase(faction.data.ID);
    // The members hear nothing of somebody who has not applied.
    if (std::erase(faction.data.PendingJoinUserIds, playerId) == 0) return;
    faction.data.ApplicationTexts.erase(playerId);
    changedPlayers.insert(playerId);
    MarkChanged(faction);
}

void Factions::Decide(StoredFaction& faction, const std::string& applicantId, const std::string& deciderId,
                      bool isAccepted) {
    if (std::ranges::count(faction.data.PendingJoinUserIds, applicantId) == 0) Refuse(ErrorCode::PlayerIsGone);
    EndApplication(faction, applicantId);
    if (isAccepted) Add(faction, applicantId, FactionRoles::Recruit);
    const AllianceUserData& applicant = GetMember(applicantId).profile;
    const auto type = isAccepted ? ChatEntryInfo::EType::RequestAccepted : ChatEntryInfo::EType::RequestRejected;
    FactionChat::PostNotice(call, faction, isAccepted ? "ACCEPTED" : "REJECTED", applicant,
                            {{"by", GetMember(deciderId).profile.Name}}, type);
    if (isAccepted) {
        FactionChat::PostNotice(call, faction, "JOINED", applicant);
        WriteLetter(applicantId, "!!MAIL_FACTION_ACCEPTED", "!!MAIL_FACTION_ACCEPTED_BODY", faction);
        Pushes::Tell(call, applicantId, ApplicationApprovedMessage{faction.data.ID, faction.data.Name});
    } else {
        WriteLetter(applicantId, "!!MAIL_FACTION_REJECTED", "!!MAIL_FACTION_REJECTED_BODY", faction);
        Pushes::Tell(call, applicantId,
                     ApplicationRejectedMessage{*DescribeStanding(applicantId).applications, faction.data.Name});
    }
}

void Factions::WriteLetter(const std::string& playerId, std::string subject, std::string body,
                           const StoredFaction& faction) {
    if (Cast::Instance().ContainsKey(playerId)) return;
    Mailbox::Post(call, playerId,
                  {.id = "faction-" + NewGuid(),
                   .subject = std::move(subject),
                   .body = std::move(body),
                   .values = {{"faction", faction.data.Name}}});
}

void Factions::Remove(StoredFaction& faction, const std::string& playerId, bool isKicked) {
    StoredMember& member = GetMember(playerId);
    member.profile.AllianceID.clear();
    member.profile.Role = FactionRoles::Recruit;
    std::erase(faction.data.MemberIds, playerId);
    const auto isOthers = [&](const HealRequest& request) { return request.userId != playerId; };
    const auto own = std::ranges::stable_partition(faction.help, isOthers);
    member.help.assign(own.begin(), own.end());
    faction.help.erase(own.begin(), own.end());
    if (!member.help.empty()) HealRequests::TellMembers(call, faction);
    changedPlayers.insert(playerId);
    MarkChanged(faction);
    const MemberRemovedMessage news{faction.data.ID, playerId, isKicked, Describe(faction, false).faction.Power,
                                    faction.data.Name};
    TellOthers(faction, news);
    if (isKicked) {
        Pushes::Tell(call, playerId, news);
        WriteLetter(playerId, "!!ALLIANCE_KICK_TITLE", "!!ALLIANCE_KICK_MESSAGE", faction);
    }
    if (faction.data.MemberIds.empty()) return Disband(faction);
    if (faction.data.Owner != playerId) return;

    const auto order = [this](const std::string& id) {
        const AllianceUserData& member = GetMember(id).profile;
        return std::pair(member.GetRank(), -member.PlayerPower);
    };
    SetLeader(faction, *std::ranges::min_element(faction.data.MemberIds, {}, order));
}

void Factions::Disband(StoredFaction& faction) {
    for (const std::string& applicant : faction.data.PendingJoinUserIds) {
        GetMember(applicant).applications.erase(faction.data.ID);
        changedPlayers.insert(applicant);
    }
    call.db.Run("DELETE FROM factions WHERE id = ?", {faction.data.ID});
    faction = {};
}

void Factions::SetRole(StoredFaction& faction, const std::string& playerId, const std::string& role) {
    GetMember(playerId).profile.Role = role;
    MarkChanged(faction);
    Pushes::Tell(call, playerId, OwnRoleMessage{faction.data.ID, faction.data.Name, role});
}

void Factions::SetLeader(StoredFaction& faction, const std::string& playerId) {
    const FactionPermissionData* second = FactionRoleTable().GetTargetRole(FactionRoles::Leader, -1);
    const std::string previous = std::exchange(faction.data.Owner, playerId);
    if (std::ranges::count(faction.data.MemberIds, previous) > 0) SetRole(faction, previous, second->ID);
    SetRole(faction, playerId, FactionRoles::Leader);
}

void Factions::AddXP(StoredFaction& faction, int xp) {
    const FactionPerksDataManager& levels = FactionPerksDataManager::Instance();
    AllianceData& data = faction.data;
    data.XP += xp;
    for (int needed; (needed = levels.GetExpToNext(data.Level)) > 0 && data.XP >= needed;) {
        data.XP -= needed;
        ++data.Level;
        FactionChat::PostNotice(call, faction, "LEVELUP", GetMember(data.Owner).profile,
                                {{"faction_level", data.Level}});
        MarkChanged(faction);
    }
}

bool Factions::IsFull(const StoredFaction& faction) const {
    const FactionPerkDataItem* level = FactionPerksDataManager::Instance().GetLevel(faction.data.Level);
    return !level || std::ssize(faction.data.MemberIds) >= level->MemberLimit;
}

void Factions::MarkChanged(const StoredFaction& faction) {
    changedFactions.insert(faction.data.ID);
}

AllianceUserData Factions::DescribeMember(const std::string& playerId) {
    return FactionProfiles::Describe(call, GetMember(playerId).profile);
}

FactionRecord Factions::Describe(const StoredFaction& faction, bool forMembers) {
    FactionRecord record{faction.data};
    AllianceData& data = record.faction;
    const FactionPerkDataItem* level = FactionPerksDataManager::Instance().GetLevel(data.Level);
    data.MaxMemberCount = level ? level->MemberLimit : 0;
    data.MemberCount = static_cast<int>(data.MemberIds.size());
    data.HelpWeeklyAvg += static_cast<float>(faction.helpTimes.size());
    if (!forMembers) {
        data.PendingJoinUserIds.clear();
        data.ApplicationTexts.clear();
    }
    for (const std::string& id : data.MemberIds) {
        record.players.push_back(DescribeMember(id));
        data.Power += static_cast<float>(record.players.back().PlayerPower);
    }
    for (const std::string& id : data.PendingJoinUserIds) record.players.push_back(DescribeMember(id));
    return record;
}

// The newest factions come first. However many the players found, those of the cast stay on the list.
std::vector<FactionRecord> Factions::ListOpen() {
    int placesForPlayers = 100;
    std::vector<Database::Row> ids = call.db.Run("SELECT id FROM factions WHERE admits ORDER BY rowid DESC");
    std::erase_if(ids, [&](const Database::Row& row) {
        return !CastFactions::Instance().ContainsKey(row[0]) && --placesForPlayers < 0;
    });
    return List(ids);
}

// The shortest names come first: whoever writes a whole name finds it, however many others contain it.
std::vector<FactionRecord> Factions::Search(const std::string& name) {
    return List(call.db.Run("SELECT id FROM factions WHERE instr(upper(name), upper(?)) ORDER BY length(name) LIMIT 50",
                            {name}));
}

std::vector<FactionRecord> Factions::List(const std::vector<Database::Row>& ids) {
    std::vector<FactionRecord> records;
    for (const Database::Row& row : ids) {
        const StoredFaction& faction = *Find(row[0]);
        records.push_back(Describe(faction, faction.data.HasMember(call.playerId)));
    }
    return records;
}

PlayerAllianceMessage Factions::DescribeStanding(const std::string& playerId) {
    PlayerAllianceMessage message{.applications = std::vector<std::string>()};
    if (const StoredFaction* faction = FindOf(playerId)) message.record = Describe(*faction, true);
    for (const auto& [factionId, time] : GetMember(playerId).applications) message.applications->push_back(factionId);
    return message;
}

void Factions::Finish() {
    for (const std::string& factionId : changedFactions) {
        const StoredFaction* faction = Find(factionId);
        if (!faction) continue;
        const bool admits =
            faction->data.RecruitmentStatus != AllianceData::FACTION_TYPE_ID_CLOSED && !IsFull(*faction);
        call.db.Run("UPDATE factions SET admits = ? WHERE id = ?", {int64_t{admits}, factionId});
        changedPlayers.insert(faction->data.MemberIds.begin(), faction->data.MemberIds.end());
    }
    for (const std::string& playerId : changedPlayers) {
        if (!Cast::Instance().ContainsKey(playerId)) Pushes::Tell(call, playerId, DescribeStanding(playerId));
    }
}
