#include "social/feud/tiles/FactionFeudMemberLineupTileScript.h"

#include "core/text/FillText.h"
#include "core/text/TextFormat.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/account/GRPlayerData.h"
#include "resources/loading/ShowPicture.h"
#include "social/feud/SampleFeud.h"
#include "social/feud/tables/FactionFeudScoring.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/CountUp.h"
#include "ui/parts/Countdown.h"

namespace {

void FillMemberSample(FactionFeudMemberLineupTileScript& tile) {
    MakeSampleFeud(FactionFeudManager::State::Brawling);
    tile.Populate(FactionFeudManager::Instance()->GetTeam()->members.at(1), {.slotNumber = 2});
}

}  // namespace

SCREEN("frontEnd_factionfeud_member_tile", FactionFeudMemberLineupTileScript, FillMemberSample);

void FactionFeudMemberLineupTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, contentRoot, waitingRoot, waitingText, emptyJoinButton, emptySetupButton, editButton, leaveButton,
           slotMark);
    FIELDS(f, background, slotNumText, memberName, superStarCountText, talentText, warScoreMultiplierText);
    FIELDS(f, warScoreText, portraits, arrivalTween, colorMine, colorAlly, colorDead);
    FIELDS(f, hiddenIfBooked, shownIfBooked, shownIfTooFewAreFree, locks, bookingText, bookingTimer);
}

void FactionFeudMemberLineupTileScript::Populate(const FactionFeudMember& newMember, Options options) {
    const bool isArrival = hasBeenShown && (!member || member->ID != newMember.ID);
    member = newMember;
    ShowContent(true);
    const bool isMine = member->ID == GRPlayerData::Current().ID;
    const bool isDefeated = member->GetTotalWrestlerCount() > 0 && member->IsDefeated();
    background->SetColor(isDefeated ? colorDead : isMine ? colorMine : colorAlly);
    contentRoot->GetComponent<CanvasGroup>()->SetAlpha(isDefeated ? 0.5f : 1);
    slotMark->SetActive(options.slotNumber > 0);
    slotNumText->SetText(FillText("{0}", {options.slotNumber}));
    const bool isBooked = options.booking.has_value();
    isShortOfWrestlers = isBooked && !options.canPickOthers;
    for (const Ref<SceneObject>& part : hiddenIfBooked) part->SetActive(!isBooked);
    for (const Ref<SceneObject>& part : shownIfBooked) part->SetActive(isBooked && options.canPickOthers);
    for (const Ref<SceneObject>& part : shownIfTooFewAreFree) part->SetActive(isShortOfWrestlers);
    if (isBooked) {
        bookingText->SetText(FillText("!!FF_BOOKED_IN", {options.booking->cardName}));
        bookingTimer->Start(options.booking->ends);
    }
    editButton->SetActive(isMine && options.canEdit && !isBooked);
    leaveButton->SetActive(isMine && options.canLeave);

    memberName->SetText(member->name);
    superStarCountText->SetText(
        FillText("{0} / {1}", {member->GetUninjuredWrestlerCount(), member->GetTotalWrestlerCount()}));
    const int talent = member->GetTotalTalent();
    talentText->SetText(FillText("{0}", {talent}));
    warScoreMultiplierText->SetText(
        EngineUtils::FormatMultiplier(FactionFeudMultiplierDataManager::Instance().GetMultiplier(talent)));
    isArrival ? warScoreText->Set(member->warScore) : warScoreText->CountTo(member->warScore);

    ShowPortraits(isBooked);
    if (isArrival) arrivalTween->Play();
}

void FactionFeudMemberLineupTileScript::ShowPortraits(bool canBeBooked) {
    const std::vector<WrestlerPtr> wrestlers = member->GetWrestlers();
    for (size_t i = 0; i < portraits.size(); ++i) {
        portraits[i]->GetObject().GetParent()->SetActive(i < wrestlers.size());
        if (i >= wrestlers.size()) continue;
        const bool isLocked = canBeBooked && wrestlers[i]->InFightCard;
        ShowPicture(wrestlers[i]->PortraitTexture(), portraits[i]);
        portraits[i]->SetEffect(isLocked || wrestlers[i]->isDefeatedFF() ? PictureEffect::Grey : PictureEffect::None);
        locks[i]->SetActive(isLocked);
    }
}

void FactionFeudMemberLineupTileScript::PopulateEmpty(Empty kind) {
    member.reset();
    ShowContent(false);
    waitingText->SetActive(kind == Empty::Waiting);
    emptyJoinButton->SetActive(kind == Empty::Join);
    emptySetupButton->SetActive(kind == Empty::Setup);
}

void FactionFeudMemberLineupTileScript::PlayTranslationTween(const FactionFeudMemberLineupTileScript& from) {
    arrivalTween->ForceEnd();
    gliding.Stop();
    gliding = StartRoutine(Glide(from.GetRect().GetAnchoredPosition() - GetRect().GetAnchoredPosition()));
}

Routine FactionFeudMemberLineupTileScript::Glide(Vec2 way) {
    constexpr float seconds = 0.25f;
    const Callback<float> move(this,
                               [this, way](float share) { contentRoot->GetRect().SetAnchoredPosition(way * share); });
    co_await Ramp(1, 0, seconds, move);
}

void FactionFeudMemberLineupTileScript::ShowContent(bool isFilled) {
    hasBeenShown = true;
    contentRoot->SetActive(isFilled);
    waitingRoot->SetActive(!isFilled);
}
