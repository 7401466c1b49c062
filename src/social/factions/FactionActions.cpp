#include "social/factions/FactionActions.h"

#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/PlayerText.h"
#include "core/text/ProfanityFilterData.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "modes/events/IAchievements.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionEvents.h"
#include "social/factions/protocol/FactionRecords.h"
#include "social/factions/protocol/HealRequestRecords.h"
#include "social/factions/tables/FactionPermissionData.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/popups/SimplePopupController.h"

namespace {

/// `done` hears of success only after `onSuccess` has run.
template <class Request>
void SendFactionRequest(const Request& request, Completion done, std::function<void()> onSuccess = {}) {
    const Completion answered([done, onSuccess](Outcome outcome) {
        if (outcome == Outcome::Done && onSuccess) onSuccess();
        done.Finish(outcome);
    });
    FactionActions::MakeChange(request, answered)->ExecuteBlocking();
}

void Confirm(std::string title, std::string body, std::string yes, PopupButtonCallback confirmed) {
    SimplePopupController::Instance()->ShowPrompt({.title = std::move(title),
                                                   .body = std::move(body),
                                                   .positiveCallback = std::move(confirmed),
                                                   .buttonText = std::move(yes)});
}

std::string GetNameOfRole(const std::string& id) {
    const FactionPermissionData* role = FactionPermissionsDataManager::Instance().GetData(id, AllowNull);
    return role ? role->GetName() : id;
}

/// Asks for a text of the faction, which may be empty. If the server refuses it, the player gets it back to change it.
template <class Request>
void EditMessage(std::string title, std::string text, const char* attribute) {
    const auto send = [title, attribute] {
        const std::string edited =
            PlayerText::MakeFit(SimplePopupController::Instance()->GetInputValue(), longestFactionMessage);
        const Completion answered([title, edited, attribute](Outcome outcome) {
            if (outcome == Outcome::Failed) EditMessage<Request>(title, edited, attribute);
        });
        SendFactionRequest(Request{edited}, answered, [attribute] {
            Analytics::TrackAllianceDataV2("attribute", {{"attribute_type", attribute}});
        });
    };
    SimplePopupController::Instance()->ShowInput(
        {.title = std::move(title),
         .positiveCallback = send,
         .primaryInputConfig = {.characterLimit = longestFactionMessage, .defaultText = std::move(text)}});
}

void AskToBeLetIn(std::string factionId, Completion done);

void Apply(const std::string& factionId, Completion done) {
    const std::string message = SimplePopupController::Instance()->GetInputValue();
    if (Trim(message).empty()) return AskToBeLetIn(factionId, done);
    if (ProfanityFilterDataManager::Instance().ContainsProfanity(message)) {
        SimplePopupController::PlayErrorSound();
        SimplePopupController::Instance()->ShowMessage("!!FACTION_JOIN_REQUEST_INVALID_TITLE",
                                                       "!!FACTION_JOIN_REQUEST_INVALID_BODY",
                                                       [=] { AskToBeLetIn(factionId, done); });
        return;
    }
    SendFactionRequest(ApplyToAllianceRequest{factionId, message}, done, [factionId] {
        const AlliancePtr faction = AllianceManager::Instance()->FindAllianceData(factionId);
        Analytics::TrackAllianceDataV2("Invite Sent", {}, faction.get());
        ToastController::ShowSimpleText("!!FACTION_JOIN_REQUEST_SENT");
        GRPlayerData::Current().Social.SaveJoinRequest(factionId);
        AllianceManager::Instance()->AddApplication(factionId);
    });
}

void AskToBeLetIn(std::string factionId, Completion done) {
    SimplePopupController::Instance()->ShowInput(
        {.title = "!!FACTION_JOIN_REQUEST_TITLE",
         .positiveCallback = [=] { Apply(factionId, done); },
         .buttonText = "!!FACTION_JOIN_REQUEST_SEND",
         .primaryInputConfig = {.characterLimit = longestFactionMessage,
                                .defaultText = QelLocalization::Get("!!FACTION_REQUEST_DEFAULT_TEXT")}});
}

/// Whom a leader leaves his faction to: the member of the highest role, the strongest of these.
std::optional<std::string> FindNextLeader() {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    const AlliancePtr& own = factions->GetPlayerAlliance();
    if (!own || own->Owner != GRPlayerData::Current().ID || own->MemberIds.size() < 2) return {};
    std::vector<AllianceUserPtr> members = factions->GetMembers(*own);
    std::erase_if(members, [&](const AllianceUserPtr& member) { return member->Id == own->Owner; });
    const auto next = std::ranges::min_element(
        members, {}, [](const AllianceUserPtr& member) { return std::pair(member->GetRank(), -member->PlayerPower); });
    return next == members.end() ? "" : (*next)->Id;
}

void Quit(Completion done) {
    Analytics::TrackAllianceDataV2("Leave");
    SendFactionRequest(LeaveAllianceRequest{FindNextLeader()}, done);
}

}  // namespace

void FactionActions::NameOwnFaction(QZServerOp& op) {
    constexpr std::string_view alwaysNamed[] = {LeaveAllianceRequest::path, SetAllianceDescriptionRequest::path,
                                                SetAllianceSymbolRequest::path, SetAllianceStatusRequest::path};
    // Behind the gate, the server knows the faction of whoever asks.
    const bool isKnown =
        FeatureSwitches::DevFaction_SecurityUpdate_Active() && std::ranges::count(alwaysNamed, op.path) == 0;
    const AlliancePtr& own = AllianceManager::Instance()->GetPlayerAlliance();
    if (own && !isKnown) op.AddField("syndicate_id", own->ID);
}

Completion FactionActions::RefreshBefore(Completion answered) {
    return Completion([answered = std::move(answered)](Outcome outcome) {
        if (outcome == Outcome::Done) AllianceManager::Instance()->RefreshPlayerAlliance();
        answered.Finish(outcome);
    });
}

void FactionActions::PromoteUser(const AllianceUserData& member, Completion done) {
    if (!AllianceManager::Instance()->Outranks(member)) return;
    const std::string role = member.GetPromotedRole();
    if (role == FactionPermissionsDataManager::Instance().GetHighestRole()) return TransferLeadership(member, done);
    Confirm(
        "!!FACTION_CONFIRM_PROMOTE_TITLE",
        FillText("!!FACTION_CONFIRM_PROMOTE_DESC", {{"target_user", member.Name}, {"new_role", GetNameOfRole(role)}}),
        "!!ALLIANCE_PROMOTE", [=, id = member.Id] {
            SendFactionRequest(PromoteMemberRequest{id, role}, done);
        });
}

void FactionActions::DemoteUser(const AllianceUserData& member, Completion done) {
    const std::string role = member.GetDemotedRole();
    if (!AllianceManager::Instance()->Outranks(member) || role == member.Role) return;
    Confirm(
        "!!FACTION_CONFIRM_DEMOTE_TITLE",
        FillText("!!FACTION_CONFIRM_DEMOTE_DESC", {{"target_user", member.Name}, {"new_role", GetNameOfRole(role)}}),
        "!!ALLIANCE_DEMOTE", [=, id = member.Id] {
            SendFactionRequest(DemoteMemberRequest{{id, role}}, done);
        });
}

void FactionActions::TransferLeadership(const AllianceUserData& member, Completion done) {
    Confirm("!!ALLIANCE_CONFIRM_LEAD_TRANSFER", FillText("!!ALLIANCE_CONFIRM_LEAD_TRANSFER_DESC", {member.Name}),
            "!!ALLIANCE_TRANSFER", [=, id = member.Id] { SendFactionRequest(TransferLeadershipRequest{id}, done); });
}

void FactionActions::KickUser(const AllianceUserData& member, Completion done) {
    Confirm("!!FACTION_CONFIRM_KICK_TITLE", FillText("!!FACTION_CONFIRM_KICK_DESC", {{"target_user", member.Name}}),
            "!!ALLIANCE_KICK", [=, id = member.Id] { SendFactionRequest(KickMemberRequest{id}, done); });
}

void FactionActions::AcceptJoinRequest(const std::string& userId, Completion done) {
    SendFactionRequest(ApproveApplicationRequest{userId}, done);
}

void FactionActions::RejectJoinRequest(const std::string& userId, Completion done) {
    SendFactionRequest(RejectApplicationRequest{userId}, done);
}

void FactionActions::JoinAlliance(const AllianceData& faction, Completion done) {
    if (faction.RecruitmentStatus == AllianceData::FACTION_TYPE_ID_REQUEST) return AskToBeLetIn(faction.ID, done);
    if (faction.RecruitmentStatus != AllianceData::FACTION_TYPE_ID_OPEN) return;
    SendFactionRequest(JoinAllianceRequest{faction.ID}, done, [name = faction.Name] {
        SimplePopupController::Instance()->ShowMessage("!!ALLIANCE_JOIN_TITLE",
                                                       FillText("!!ALLIANCE_JOIN_MESSAGE", {{"faction", name}}));
    });
}

void FactionActions::QuitAlliance(Completion done) {
    const AlliancePtr faction = AllianceManager::Instance()->GetPlayerAlliance();
    const bool isLast = faction && faction->MemberIds.size() == 1;
    SimplePopupController::Instance()->ShowPrompt(
        {.title = "!!ALLIANCE_CONFIRM_LEAVE_TITLE",
         .body = isLast ? "!!ALLIANCE_CONFIRM_LEAVE_LAST" : "!!ALLIANCE_CONFIRM_LEAVE",
         .positiveCallback = [done] { Quit(done); },
         .buttonText = "!!ALLIANCE_LEAVE",
         .noButtonText = "!!ALLIANCE_STAY"});
}

void FactionActions::EditMessageOfTheDay() {
    const AlliancePtr faction = AllianceManager::Instance()->GetPlayerAlliance();
    if (faction) EditMessage<SetAllianceHeadlineRequest>("!!FACTION_MOTD", faction->Headline, "edit_day_message");
}

void FactionActions::EditRecruitingMessage() {
    const AlliancePtr faction = AllianceManager::Instance()->GetPlayerAlliance();
    if (faction)
        EditMessage<SetAllianceDescriptionRequest>("!!FACTION_RECRUITING_MESSAGE", faction->Description,
                                                   "edit_recruiting _message");
}

void FactionActions::WriteMassMessage(const std::string& subject, const std::string& body) {
    const auto written = [] {
        const Ref<SimplePopupController> popup = SimplePopupController::Instance();
        const SyndicateSendMessageRequest letter{
            PlayerText::MakeFit(popup->GetInputValue(), SyndicateSendMessageRequest::longestSubject),
            PlayerText::MakeFit(popup->GetSecondaryInputValue(), SyndicateSendMessageRequest::longestBody)};
        const Completion answered([letter](Outcome outcome) {
            if (outcome == Outcome::Failed) WriteMassMessage(letter.subject, letter.body);
        });
        if (letter.body.empty()) return answered.Fail();
        SendFactionRequest(letter, answered, [] { ToastController::ShowSimpleText("!!FACTION_MASS_MESSAGE_SENT"); });
    };
    SimplePopupController::Instance()->ShowInput(
        {.title = "!!FACTION_MASS_MESSAGING_TITLE",
         .positiveCallback = written,
         .buttonText = "!!FACTION_MASS_MESSAGE_SEND",
         .primaryInputConfig = {.characterLimit = SyndicateSendMessageRequest::longestSubject,
                                .defaultText = subject,
                                .hint = "!!FACTION_MASS_MESSAGE_ENTER_TITLE"},
         .secondaryInputConfig = InputFieldConfig{.characterLimit = SyndicateSendMessageRequest::longestBody,
                                                  .defaultText = body,
                                                  .hint = "!!FACTION_MASS_MESSAGE_ENTER_BODY"}});
}

void FactionActions::SendHealRequest(const std::string& wrestlerId, Completion done, bool isForHearts) {
    const int slots = MiscParams::HealRequestSlotCount();
    if (std::ssize(AllianceManager::Instance()->GetOwnHealRequests()) >= slots) {
        ToastController::ShowSimpleText(FillText("!!FACTION_TOAST_MAX_HELP_REQUEST", {{"max", slots}}));
        return done.Fail();
    }
    const auto asked = [] {
        Analytics::TrackAllianceDataV2("Help Request");
        AllianceManager::Instance()->UpdateHealRequestData();
    };
    SendHealRequestRequest request{.wrestlerId = wrestlerId, .timeSubmission = QZUtils::EpochTime()};
    if (const WrestlerPtr wrestler = GRResourceData::Current().GetWrestler(wrestlerId)) {
        request.uniqueId = wrestler->UniqueId;
        request.timeExpire = isForHearts ? 0 : std::max<int64_t>(wrestler->GetTimeOfRecovery(), 0);
    }
    SendFactionRequest(request, done, asked);
}

void FactionActions::AcceptHealRequest(const std::string& userId, const std::string& wrestlerId, Completion done) {
    const auto helped = [before = GRResourceData::Current().AllianceCurrency()] {
        const int pennants = GRResourceData::Current().AllianceCurrency() - before;
        ToastController::ShowSimpleText(
            FillText(pennants > 0 ? "!!FACTION_HELP_THANKS" : "!!FACTION_HELP_THANKS_ONLY", {pennants}));
        Analytics::TrackAllianceDataV2("Help Sent");
        for (const auto condition : {AchievementConditionType::Heal_Help, AchievementConditionType::Daily_Heal_Help})
            Neighbour<IAchievements>().SetAchievement(condition, 1);
    };
    SendFactionRequest(AcceptHealRequestRequest{userId, wrestlerId}, done, helped);
}
