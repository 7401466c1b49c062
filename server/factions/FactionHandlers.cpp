#include "core/params/MiscParams.h"
#include "core/text/PlayerText.h"
#include "core/util/Guid.h"
#include "net/protocol/ChatRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/account/Bans.h"
#include "server/chat/BlockedPlayers.h"
#include "server/chat/ChatPosts.h"
#include "server/factions/FactionChat.h"
#include "server/factions/FactionProfiles.h"
#include "server/factions/Factions.h"
#include "server/frame/Deeds.h"
#include "server/frame/Handlers.h"
#include "server/frame/RequireRow.h"
#include "server/mail/Mailbox.h"
#include "server/players/People.h"
#include "server/profile/StoredPlayer.h"
#include "server/pvp/PlayerTournament.h"
#include "social/factions/rules/FactionName.h"
#include "social/factions/tables/AllianceLogoData.h"
#include "social/factions/tables/FactionPermissionData.h"
#include "superstars/tables/WrestlerData.h"

namespace {

using FactionRight = FactionPermissionData;

// Looking around

/// Somebody else may have let the player in, so it is also asked when he looks at his faction.
void CountJoining(Call& call) {
    StoredMember& member = Factions::Of(call).GetMember(call.playerId);
    const std::string& factionId = member.profile.AllianceID;
    if (factionId.empty() || member.countedFactionId == factionId) return;
    member.countedFactionId = factionId;
    Deeds::Tell(call, {"factionJoin"});
}

PlayerAllianceMessage GetPlayerAlliance(Call& call, const GetPlayerAllianceRequest&) {
    CountJoining(call);
    return Factions::Of(call).DescribeStanding(call.playerId);
}
HANDLER(GetPlayerAlliance);

AlliancesMessage GetOpenAlliances(Call& call, const GetOpenAlliancesRequest&) {
    return {Factions::Of(call).ListOpen()};
}
HANDLER(GetOpenAlliances);

AlliancesByNameMessage GetAllAlliancesByName(Call& call, const GetAllAlliancesByNameRequest& request) {
    return {{Factions::Of(call).Search(request.name)}};
}
HANDLER(GetAllAlliancesByName);

AllianceMessage GetAlliance(Call& call, const GetAllianceRequest& request) {
    Factions& factions = Factions::Of(call);
    const StoredFaction* faction = factions.Find(request.factionId);
    if (!faction) return {};
    const bool isOwn = factions.FindOf(call.playerId) == faction;
    return {factions.Describe(*faction, isOwn)};
}
HANDLER(GetAlliance);

OtherAlliancesMessage GetOtherAlliances(Call& call, const GetOtherAlliancesRequest& request) {
    constexpr size_t mostAtOnce = 100;
    if (request.factionIds.size() > mostAtOnce) Refuse(ErrorCode::BadRequest);
    Factions& factions = Factions::Of(call);
    OtherAlliancesMessage others;
    for (const std::string& id : request.factionIds) {
        if (const StoredFaction* faction = factions.Find(id))
            others.records.push_back(factions.Describe(*faction, false));
    }
    return others;
}
HANDLER(GetOtherAlliances);

DoesAllianceExistRequest::Reply DoesAllianceExist(Call& call, const DoesAllianceExistRequest& request) {
    return {Factions::Of(call).Find(request.factionId) != nullptr};
}
HANDLER(DoesAllianceExist);

PlayerProfileByIdMessage GetPlayerProfileById(Call& call, const GetPlayerProfileByIdRequest& request) {
    const std::optional<Person> person = People::Find(call, request.userId);
    if (!person) Refuse(ErrorCode::UnknownId);
    AllianceUserData& known = Factions::Of(call).GetMember(request.userId).profile;
    if (!person->castMember) FactionProfiles::Refresh(call.For(request.userId), known);
    AllianceUserData profile = FactionProfiles::Describe(call, known);
    PlayerTournament::DescribeStanding(call, profile);
    return {std::move(profile)};
}
HANDLER(GetPlayerProfileById);

void UpdateLastOnline(Call& call, const UpdateLastOnlineRequest&) {
    Factions::Of(call);
}
HANDLER(UpdateLastOnline);

/// The picture must show a superstar of the player, or be one that everybody may take.
SetPlayerProfilePictureRequest::Reply SetPlayerProfilePicture(Call& call,
                                                              const SetPlayerProfilePictureRequest& request) {
    const WrestlerData& form = RequireRow<WrestlerDataManager>(request.characterId);
    const bool isForEverybody = std::ranges::count(MiscParams::DefaultProfilePictures(), form.ID) > 0;
    if (!isForEverybody && !StoredPlayer::Of(call).FindWrestlerOfGroup(form.SSGroupID)) Refuse(ErrorCode::NotOwned);
    Factions& factions = Factions::Of(call);
    factions.GetMember(call.playerId).profile.ProfilePicID = form.ID;
    if (const StoredFaction* faction = factions.FindOf(call.playerId)) {
        factions.MarkChanged(*faction);
        factions.TellOthers(*faction, AllianceEditedMessage{faction->data.ID, "profile_picture",
                                                            call.playerId + ":" + request.characterId});
    }
    return {};
}
HANDLER(SetPlayerProfilePicture);

// Founding, joining and leaving

void RequireNoFaction(Call& call) {
    if (Factions::Of(call).FindOf(call.playerId)) Refuse(ErrorCode::IsInFaction);
}

const std::string& RequireStatus(const std::string& status) {
    const auto known = {AllianceData::FACTION_TYPE_ID_OPEN, AllianceData::FACTION_TYPE_ID_CLOSED,
                        AllianceData::FACTION_TYPE_ID_REQUEST};
    if (std::ranges::count(known, status) == 0) Refuse(ErrorCode::BadRequest);
    return status;
}

/// The logo must be one that the faction may wear.
const std::string& RequireLogo(const AllianceData& faction, const std::string& name) {
    const AllianceLogoData* logo = AllianceLogoDataManager::Instance().GetDataByName(name);
    if (!logo || logo->Name != name) Refuse(ErrorCode::UnknownId);
    if (!faction.IsLogoAvailable(logo->Filename)) Refuse(ErrorCode::NotOwned);
    return name;
}

CreateAllianceRequest::Reply CreateAlliance(Call& call, const CreateAllianceRequest& request) {
    RequireNoFaction(call);
    if (!FactionName::IsFit(request.name)) Refuse(ErrorCode::TextIsRefused);
    StoredPlayer::Of(call).BeginTransaction("alliance", "Create");
    StoredPlayer::Of(call).Charge(CurrencyIds::SoftCurrency, MiscParams::AllianceCreateCost());

    Factions& factions = Factions::Of(call);
    StoredFaction& faction =
        factions.Found(call.playerId, {.Name = request.name,
                                       .Description = PlayerText::MakeFit(request.description, longestFactionMessage),
                                       .Headline = PlayerText::MakeFit(request.headline, longestFactionMessage),
                                       .Symbol = RequireLogo({}, request.symbol),
                                       .RecruitmentStatus = RequireStatus(request.status)});
    FactionChat::PostNotice(call, faction, "CREATED", factions.GetMember(call.playerId).profile);
    CountJoining(call);
    return {factions.Describe(faction, true)};
}
HANDLER(CreateAlliance);

StoredFaction& RequireFaction(Call& call, const std::string& factionId) {
    StoredFaction* faction = Factions::Of(call).Find(factionId);
    if (!faction) Refuse(ErrorCode::UnknownId);
    return *faction;
}

JoinAllianceRequest::Reply JoinAlliance(Call& call, const JoinAllianceRequest& request) {
    RequireNoFaction(call);
    StoredFaction& faction = RequireFaction(call, request.factionId);
    if (faction.data.RecruitmentStatus != AllianceData::FACTION_TYPE_ID_OPEN) Refuse(ErrorCode::FactionIsNotOpen);
    ChatPosts::CountText(call);
    Factions& factions = Factions::Of(call);
    factions.Add(faction, call.playerId, FactionRoles::Recruit);
    FactionChat::PostNotice(call, faction, "JOINED", factions.GetMember(call.playerId).profile);
    if (const CastMember* leader = Cast::Instance().GetData(faction.data.Owner, AllowNull))
        FactionChat::SayLine(call, faction, *leader, "WELCOME");
    CountJoining(call);
    return {};
}
HANDLER(JoinAlliance);

ApplyToAllianceRequest::Reply ApplyToAlliance(Call& call, const ApplyToAllianceRequest& request) {
    RequireNoFaction(call);
    StoredFaction& faction = RequireFaction(call, request.factionId);
    Factions& factions = Factions::Of(call);
    if (faction.data.RecruitmentStatus != AllianceData::FACTION_TYPE_ID_REQUEST) Refuse(ErrorCode::FactionIsNotOpen);
    if (factions.IsFull(faction)) Refuse(ErrorCode::FactionIsFull);
    const std::string message = PlayerText::MakeFit(request.message, longestFactionMessage);
    if (message.empty()) Refuse(ErrorCode::TextIsRefused);
    ChatPosts::CheckPace(call);
    factions.Apply(faction, call.playerId, message);
    return {request.factionId};
}
HANDLER(ApplyToAlliance);

RevokeApplicationRequest::Reply RevokeApplication(Call& call, const RevokeApplicationRequest& request) {
    Factions& factions = Factions::Of(call);
    if (StoredFaction* faction = factions.Find(request.factionId)) factions.EndApplication(*faction, call.playerId);
    return {request.factionId};
}
HANDLER(RevokeApplication);

LeaveAllianceRequest::Reply LeaveAlliance(Call& call, const LeaveAllianceRequest&) {
    Factions& factions = Factions::Of(call);
    StoredFaction& faction = factions.RequireOwn();
    FactionChat::PostNotice(call, faction, "LEFT", factions.GetMember(call.playerId).profile);
    factions.Remove(faction, call.playerId);
    return {};
}
HANDLER(LeaveAlliance);

// Members and applicants

/// A member of the asking player's faction with a lower role than his.
AllianceUserData& RequireLowerMember(Call& call, const StoredFaction& faction, const std::string& userId) {
    AllianceUserData& member = Factions::Of(call).GetMember(userId).profile;
    if (!faction.data.HasMember(userId)) Refuse(ErrorCode::PlayerIsGone);
    if (Factions::Of(call).GetMember(call.playerId).profile.GetRank() >= member.GetRank())
        Refuse(ErrorCode::RoleForbidsIt);
    return member;
}

JsonObject NameActor(Call& call) {
    return {{"by", Factions::Of(call).GetMember(call.playerId).profile.Name}};
}

ApproveApplicationRequest::Reply ApproveApplication(Call& call, const ApproveApplicationRequest& request) {
    Factions& factions = Factions::Of(call);
    StoredFaction& faction = factions.RequireOwn(&FactionRight::MemberAccept);
    factions.Decide(faction, request.userId, call.playerId, true);
    return {{faction.data.ID, request.userId}};
}
HANDLER(ApproveApplication);

RejectApplicationRequest::Reply RejectApplication(Call& call, const RejectApplicationRequest& request) {
    Factions& factions = Factions::Of(call);
    StoredFaction& faction = factions.RequireOwn(&FactionRight::MemberAccept);
    factions.Decide(faction, request.userId, call.playerId, false);
    return {{faction.data.ID, request.userId}};
}
HANDLER(RejectApplication);

KickMemberRequest::Reply KickMember(Call& call, const KickMemberRequest& request) {
    Factions& factions = Factions::Of(call);
    StoredFaction& faction = factions.RequireOwn(&FactionRight::MemberKick);
    const AllianceUserData& member = RequireLowerMember(call, faction, request.userId);
    FactionChat::PostNotice(call, faction, "KICKED", member, NameActor(call));
    factions.Remove(faction, request.userId, true);
    return {};
}
HANDLER(KickMember);

void ChangeRole(Call& call, const PromoteMemberRequest& request, bool FactionRight::*right, int steps) {
    Factions& factions = Factions::Of(call);
    StoredFaction& faction = factions.RequireOwn(right);
    AllianceUserData& member = RequireLowerMember(call, faction, request.userId);
    // The caller may have seen another role than the member has now.
    const FactionPermissionData* role = FactionPermissionsDataManager::Instance().GetTargetRole(member.Role, steps);
    if (role->ID != request.role || role->ID == member.Role) Refuse(ErrorCode::NotNow);
    if (role->ID == FactionRoles::Leader) Refuse(ErrorCode::RoleForbidsIt);
    factions.SetRole(faction, request.userId, role->ID);
    JsonObject details = NameActor(call);
    details["new_rank"] = role->ID;
    FactionChat::PostNotice(call, faction, steps > 0 ? "PROMOTED" : "DEOMOTED", member, std::move(details));
}

void PromoteMember(Call& call, const PromoteMemberRequest& request) {
    ChangeRole(call, request, &FactionRight::MemberPromote, 1);
}
HANDLER(PromoteMember);

// Each demotion counts as a text, so that no officer can fill the chat with the ups and downs of one member.
void DemoteMember(Call& call, const DemoteMemberRequest& request) {
    ChatPosts::CountText(call);
    ChangeRole(call, request, &FactionRight::MemberDemote, -1);
}
HANDLER(DemoteMember);

TransferLeadershipRequest::Reply TransferLeadership(Call& call, const TransferLeadershipRequest& request) {
    Factions& factions = Factions::Of(call);
    StoredFaction& faction = factions.RequireOwn(&FactionRight::MemberPromoteToLeader);
    const AllianceUserData& member = RequireLowerMember(call, faction, request.userId);
    factions.SetLeader(faction, request.userId);
    FactionChat::PostNotice(call, faction, "TRANSFER", member, NameActor(call));
    return {};
}
HANDLER(TransferLeadership);

// What the faction shows

AllianceEditedMessage EditFaction(Call& call, bool FactionRight::*right, std::string AllianceData::*field,
                                  std::string parameter, const std::string& value) {
    Factions& factions = Factions::Of(call);
    StoredFaction& faction = factions.RequireOwn(right);
    faction.data.*field = value;
    factions.MarkChanged(faction);
    const AllianceEditedMessage edited{faction.data.ID, std::move(parameter), value};
    factions.TellOthers(faction, edited);
    return edited;
}

AllianceEditedMessage SetAllianceHeadline(Call& call, const SetAllianceHeadlineRequest& request) {
    return EditFaction(call, &FactionRight::EditFactionDetails, &AllianceData::Headline, "headline",
                       PlayerText::MakeFit(request.headline, longestFactionMessage));
}
HANDLER(SetAllianceHeadline);

AllianceEditedMessage SetAllianceDescription(Call& call, const SetAllianceDescriptionRequest& request) {
    return EditFaction(call, &FactionRight::EditFactionDetails, &AllianceData::Description, "description",
                       PlayerText::MakeFit(request.description, longestFactionMessage));
}
HANDLER(SetAllianceDescription);

AllianceEditedMessage SetAllianceStatus(Call& call, const SetAllianceStatusRequest& request) {
    return EditFaction(call, &FactionRight::EditFactionStatus, &AllianceData::RecruitmentStatus, "recruitment_status",
                       RequireStatus(request.status));
}
HANDLER(SetAllianceStatus);

AllianceEditedMessage SetAllianceSymbol(Call& call, const SetAllianceSymbolRequest& request) {
    const StoredFaction& faction = Factions::Of(call).RequireOwn();
    return EditFaction(call, &FactionRight::EditFactionDetails, &AllianceData::Symbol, "symbol",
                       RequireLogo(faction.data, request.symbol));
}
HANDLER(SetAllianceSymbol);

SyndicatePurchaseLogoRequest::Reply SyndicatePurchaseLogo(Call& call, const SyndicatePurchaseLogoRequest& request) {
    Factions& factions = Factions::Of(call);
    StoredFaction& faction = factions.RequireOwn(&FactionRight::EditFactionDetails);
    const AllianceLogoData& logo = RequireRow<AllianceLogoDataManager>(request.logoId);
    if (!logo.IsUnlocked(faction.data.Level)) Refuse(ErrorCode::NotNow);
    if (faction.data.IsLogoAvailable(logo.Filename)) Refuse(ErrorCode::LimitReached);
    StoredPlayer::Of(call).BeginTransaction("alliance", "Alliance");
    StoredPlayer::Of(call).Charge({&logo.Cost, 1});
    faction.data.logos.push_back(logo.Filename);
    factions.MarkChanged(faction);
    return {};
}
HANDLER(SyndicatePurchaseLogo);

SyndicateSendMessageRequest::Reply SyndicateSendMessage(Call& call, const SyndicateSendMessageRequest& request) {
    Factions& factions = Factions::Of(call);
    const StoredFaction& faction = factions.RequireOwn(&FactionRight::SendMessage);
    ChatPosts::CheckPace(call);
    const Letter letter{.id = "faction-" + NewGuid(),
                        .subject = PlayerText::MakeFit(request.subject, request.longestSubject),
                        .body = PlayerText::MakeFit(request.body, request.longestBody),
                        .senderId = call.playerId,
                        .senderName = factions.GetMember(call.playerId).profile.Name};
    if (letter.body.empty()) Refuse(ErrorCode::TextIsRefused);
    const std::set<std::string> deaf = BlockedPlayers::FindBlockers(call.db, call.playerId);
    for (const std::string& id : faction.data.MemberIds) {
        if (id != call.playerId && !deaf.contains(id) && !Cast::Instance().ContainsKey(id))
            Mailbox::Post(call, id, letter);
    }
    return {};
}
HANDLER(SyndicateSendMessage);

}  // namespace
