#include "social/factions/screens/FactionDetailsView.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "engine/base/WhenDone.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "profile/account/GRPlayerData.h"
#include "resources/loading/ShowPicture.h"
#include "services/platform/IAgeGate.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionActions.h"
#include "social/factions/RecruitmentStatus.h"
#include "social/factions/screens/FactionRosterController.h"
#include "social/factions/tables/AllianceLogoData.h"
#include "social/factions/tables/FactionPerkData.h"
#include "social/factions/tables/FactionPermissionData.h"
#include "social/feud/tables/FactionFeudTrophyData.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(FactionDetailsView);

void FactionDetailsView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, isViewOnly, isForMembers, factionName, factionType, currentLevel, xpProgress, onlineCount, helps,
           message);
    FIELDS(f, logo, xpProgressImage, messageRoot, messageButton, buttonParent, goEditButton, goMassMessageButton);
    FIELDS(f, joinButton, rosterController, feudTrophyObject, feudTrophyImage, trophyHelpText);
    ACTIONS(f, OnClickJoin, OnClickEditMessage, OnClickMassMessage, OnClickEdit, OnClickSearch, OnClickQuit,
            OnClickPerks, SayWhyNotToJoin);
}

void FactionDetailsView::OnCreate() {
    AllianceManager::Instance()->changed.Connect(this, &FactionDetailsView::Refresh);
}

void FactionDetailsView::Populate(AlliancePtr newFaction) {
    faction = std::move(newFaction);
    Refresh();
}

bool FactionDetailsView::IsOwnFaction() const {
    return faction == AllianceManager::Instance()->GetPlayerAlliance();
}

void FactionDetailsView::Refresh() {
    if (!faction) return;
    ShowPicture(AllianceLogoDataManager::Instance().GetPicture(faction->Symbol), logo);
    factionName->SetText(faction->Name);
    factionType->SetTemplateText(RecruitmentStatus::Of(*faction).title);
    helps->SetText(EngineUtils::FormatTruncateLargeNum(static_cast<int64_t>(faction->HelpWeeklyAvg)));
    const int online = std::max(1, AllianceManager::Instance()->GetOnlineMemberCount(*faction));
    onlineCount->SetText(FillText("!!FACTION_ONLINE", {online}));

    const int missing = faction->GetXPtoNext();
    currentLevel->SetText(std::to_string(faction->Level));
    xpProgress->SetText(FactionPerksDataManager::GetFactionExpStrings(faction->XP, missing));
    xpProgressImage->SetFillAmount(FactionPerksDataManager::GetFactionExpPercent(faction->XP, missing));

    ShowMessage();
    ShowTrophy();
    ShowMemberPlates();
    ShowJoinPlate();
    rosterController->RefreshRosterList(*faction);
}

// Players who are too young for social networks see nothing that others have written.
void FactionDetailsView::ShowMessage() {
    const bool mayEdit =
        !isViewOnly && IsOwnFaction() && AllianceManager::Instance()->GetPermissions().EditFactionDetails;
    const std::string& text = isForMembers ? faction->Headline : faction->Description;
    message->SetText(text);
    messageButton->SetActive(mayEdit);
    messageRoot->SetActive((mayEdit || !Trim(text).empty()) && !Neighbour<IAgeGate>().IsSocialNetworkLocked());
}

void FactionDetailsView::ShowTrophy() {
    const FactionFeudTrophyData* trophy =
        FactionFeudTrophyDataManager::Instance().GetData(faction->FactionFeudTrophy, AllowNull);
    feudTrophyObject->SetActive(trophy != nullptr);
    if (!trophy) return;
    ShowPicture(trophy->trophyArt, feudTrophyImage);
    trophyHelpText->SetText(trophy->DescribeBoosts("!!FF_TROPHY_GIVES_BOOST"));
}

void FactionDetailsView::ShowMemberPlates() {
    const FactionPermissionData& rights = AllianceManager::Instance()->GetPermissions();
    buttonParent->SetActive(!isViewOnly && IsOwnFaction());
    goEditButton->SetActive(rights.EditFactionStatus || rights.EditFactionDetails);
    goMassMessageButton->SetActive(rights.SendMessage);
}

void FactionDetailsView::ShowJoinPlate() {
    joinButton->GetObject().SetActive(!isViewOnly && !AllianceManager::Instance()->GetPlayerAlliance());
    const std::string& status = faction->RecruitmentStatus;
    const bool isOnRequest = status == AllianceData::FACTION_TYPE_ID_REQUEST;
    const bool hasAsked = AllianceManager::Instance()->IsPendingApplication(faction->ID);
    const char* caption = isOnRequest ? "!!FACTION_ASK_TO_JOIN" : "!!FACTION_JOIN";
    if (hasAsked) caption = "!!ALLIANCE_REQUESTED_LABEL";
    whyNotToJoin = {};
    if (status == AllianceData::FACTION_TYPE_ID_CLOSED) {
        caption = "!!FACTION_RECRUITMENT_CLOSED";
        whyNotToJoin = "!!FACTION_WHY_CLOSED";
    } else if (faction->IsFull()) {
        caption = "!!FACTION_FULL";
        whyNotToJoin = "!!FACTION_WHY_FULL";
    } else if (isOnRequest && !GRPlayerData::Current().Social.CanMakeNewRequest(faction->ID)) {
        whyNotToJoin = "!!FACTION_WHY_WAIT";
    }
    joinButton->GetComponentInChildren<Plate>()->SetCaption(caption);
    joinButton->SetInteractable(whyNotToJoin.empty());
}

// The minute after a request may be over by now.
void FactionDetailsView::SayWhyNotToJoin() {
    ShowJoinPlate();
    whyNotToJoin.empty() ? OnClickJoin() : ToolTip::Show(joinButton->GetObject(), whyNotToJoin);
}

void FactionDetailsView::OnClickJoin() {
    FactionActions::JoinAlliance(*faction, WhenDone(this, [this] { joined.Raise(); }));
}

void FactionDetailsView::OnClickEditMessage() {
    isForMembers ? FactionActions::EditMessageOfTheDay() : FactionActions::EditRecruitingMessage();
}

void FactionDetailsView::OnClickMassMessage() {
    FactionActions::WriteMassMessage();
}

void FactionDetailsView::OnClickEdit() {
    UIManager::Instance()->QueuePush("frontEnd_allianceCreate");
}

void FactionDetailsView::OnClickSearch() {
    UIManager::Instance()->QueuePush("frontEnd_allianceSearch");
}

void FactionDetailsView::OnClickQuit() {
    FactionActions::QuitAlliance();
}

void FactionDetailsView::OnClickPerks() {
    UIManager::Instance()->QueuePush("frontEnd_faction_perks", ScreenInfo().Add("faction", faction));
}
