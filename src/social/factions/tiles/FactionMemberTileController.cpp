#include "social/factions/tiles/FactionMemberTileController.h"

#include "core/params/MiscParams.h"
#include "core/text/TextFormat.h"
#include "engine/canvas/Image.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "resources/loading/ShowPicture.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionActions.h"
#include "social/factions/SampleFaction.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr float secondsBetweenUpdates = 30;

void FillMemberSample(FactionMemberTileController& tile) {
    MakeSampleFaction();
    tile.Populate(AllianceManager::Instance()->GetAllianceUserData("1"));
}

}  // namespace

SCREEN("frontEnd_tile_faction_member", FactionMemberTileController, FillMemberSample);

void FactionMemberTileController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, memberName, level, role, helps, lastOnline, iconImage, ownGround, crownRoot, helpGroup, acceptedButton,
           rejectedButton, application, applicationRoot);
    ACTIONS(f, OnTapRequestAccept, OnTapRequestReject);
}

void FactionMemberTileController::OnFrame() {
    timeUntilNextUpdate -= World::GetClock().GetFrameTime();
    if (timeUntilNextUpdate > 0 || !userData) return;
    timeUntilNextUpdate = secondsBetweenUpdates;
    lastOnline->SetText(userData->GetLastOnlineText());
}

void FactionMemberTileController::Populate(const AllianceUserPtr& member) {
    userData = member;
    timeUntilNextUpdate = 0;
    memberName->SetText(member->Name);
    level->SetText(std::to_string(member->PlayerLevel));
    role->SetText(member->Role == FactionRoles::Recruit ? "" : member->GetRoleName());
    crownRoot->SetActive(member->Role == FactionRoles::Leader);
    ownGround->SetActive(member->Id == GRPlayerData::Current().ID);
    helps->SetText(EngineUtils::FormatTruncateLargeNum(member->TotalHealCount));
    ShowPicture(PlayerPictures::GetPath(*member), iconImage);
    helpGroup->SetActive(true);
    acceptedButton->GetObject().SetActive(false);
    rejectedButton->SetActive(false);
    applicationRoot->SetActive(false);
}

void FactionMemberTileController::PopulateAsApplicant(const AllianceUserPtr& applicant, std::string_view text,
                                                      bool mayDecide, bool hasRoom) {
    Populate(applicant);
    role->SetText("");
    helpGroup->SetActive(false);
    acceptedButton->GetObject().SetActive(mayDecide);
    acceptedButton->SetInteractable(hasRoom);
    rejectedButton->SetActive(mayDecide);
    applicationRoot->SetActive(!text.empty());
    application->SetText(text);
}

void FactionMemberTileController::OnTapRequestAccept() {
    FactionActions::AcceptJoinRequest(userData->Id);
}

void FactionMemberTileController::OnTapRequestReject() {
    FactionActions::RejectJoinRequest(userData->Id);
}

std::string PlayerPictures::GetPath(const AllianceUserData& user) {
    const WrestlerDataManager& forms = WrestlerDataManager::Instance();
    const auto& firstOnes = MiscParams::FirstPlayableCharacters();
    const WrestlerData* form = forms.GetData(user.ProfilePicID, AllowNull);
    if (!form && !firstOnes.empty()) form = forms.GetData(firstOnes.front(), AllowNull);
    const PosterData* poster = form ? PosterDataManager::Instance().GetPosterBySSGroupId(form->SSGroupID) : nullptr;
    return poster ? poster->GuildPortraitTexture : "";
}
