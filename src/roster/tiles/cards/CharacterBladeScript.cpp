/*
 * Shows one slot of a line-up as a card, with its wrestler or, when it is empty, with what the
 * slot asks for. Populate stores the slot's state first and then draws, and the Show methods read
 * that state. Afterwards two signals keep the card current: the player's data reports a changed
 * wrestler, and the health group's signal sets the portrait's tint. Taps go to the screen's
 * callbacks if they are set, otherwise to a default that replaces or manages the wrestler.
 */
#include "roster/tiles/cards/CharacterBladeScript.h"

#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "icons/SharedSpritesHolderDW.h"
#include "inventory/tables/BoostData.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/IRosterHub.h"
#include "roster/RosterContext.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/Portraits.h"
#include "roster/tiles/RarityStars.h"
#include "roster/tiles/TileButton.h"
#include "roster/tiles/cards/HealthInfoGroup.h"
#include "superstars/WrestlerDisplay.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/RPSData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Tweens.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

using TintState = CharacterBladeScript::TintState;

constexpr float tintSeconds = 0.4f;

Color GetTintColor(TintState state) {
    if (state == TintState::Normal) return Color::White();
    return state == TintState::Dim ? Color{0.72f, 0.72f, 0.78f} : Color{0.9f, 0.3f, 0.3f};
}

/// A count is written out from 2 on.
void ShowCount(SceneObject& mark, Label& number, int count) {
    mark.SetActive(count > 0);
    number.SetText(count > 1 ? std::to_string(count) : "");
}

void FillHeroSample(CharacterBladeScript& card) {
    card.Populate(SampleRoster::GetWrestler("SS_diva"), false, 0);
    const WrestlerPtr beaten = SampleRoster::GetWrestler("SS_robot");
    card.ShowRPSBuffAndNerf(std::array{beaten, beaten, SampleRoster::GetWrestler("SS_owl")});
}

void FillOpponentSample(CharacterBladeScript& card) {
    card.Populate(SampleRoster::GetWrestler("SS_phantom"), true, 0);
}

void FillMiniSample(CharacterBladeScript& card) {
    card.Populate(SampleRoster::GetWrestler("SS_mothwing"), false, 0, true);
}

void FillDefeatSample(CharacterBladeScript& card) {
    card.Populate(SampleRoster::GetWrestler("SS_chef"), false, 0);
}

}  // namespace

SCREEN("frontEnd_characterBlade_hero", CharacterBladeScript, FillHeroSample);
SCREEN("frontEnd_characterBlade_opponent", CharacterBladeScript, FillOpponentSample);
SCREEN("frontEnd_characterBlade_mini", CharacterBladeScript, FillMiniSample);
SCREEN("frontEnd_characterBlade_postMatch", CharacterBladeScript, FillHeroSample);
SCREEN("frontEnd_characterBlade_postMatchDefeat", CharacterBladeScript, FillDefeatSample);

void CharacterBladeScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, heroColor, opoColor, healthInfoGroup, isDefaultClickEnabled, SetGroup, UnsetGroup, plusMark);
    FIELDS(f, ClassIconBoost, RPSBuffIcon, RPSNerfIcon, BoostedIcon, weaponIcon, FeudsDeadGroup, portrait);
    FIELDS(f, requiredPortrait, border, rim, leftSlice, rightSlice, ClassIcon, RequirmentIcons, MovePips, stars);
    FIELDS(f, requiredStars, nameLabel, val_GearLevel, RPSBuffNumText, RPSNerfNumText, revealTween);
    ACTIONS(f, OnClickButton, OnClickWeapon, OnClickMovesInfo, OnClickBoostInfo, OnClickRPS);
}

void CharacterBladeScript::Populate(WrestlerPtr wrestler, bool isOpponent, int slotNum, bool isMiniMode,
                                    FightCardSlotRequirement requirement) {
    // The tint is kept for the same wrestler, so filling the card again does not restart a fade.
    // For another one it is reset with a tween of zero seconds, and tintState with it, because
    // UpdateTintState acts only on a difference.
    if (wrestler != Wrestler) {
        tintState = TintState::Normal;
        TweenColor::Begin(portrait->GetObject(), 0, Color::White());
    }
    // These fields come before the drawing: ClearMarks picks the colour of the slices by
    // IsOpponent, and ShowEmptySlot reads Slot and the requirement.
    Wrestler = std::move(wrestler);
    IsOpponent = isOpponent;
    Slot = slotNum;
    IsMiniMode = isMiniMode;
    fightCardReqData = std::move(requirement);
    GRResourceData::Current().onWrestlerUpdated.Connect(this, &CharacterBladeScript::OnWrestlerUpdated);

    GetObject().SetActive(true);
    SetGroup->SetActive(Wrestler != nullptr);
    UnsetGroup->SetActive(!Wrestler);
    ClearMarks();
    Wrestler ? ShowWrestler() : ShowEmptySlot();

    healthInfoGroup->isOpponent = isOpponent;
    // Connected before the group is filled, so a signal raised while it fills already reaches the
    // tint.
    healthInfoGroup->healthShown.Connect(this, &CharacterBladeScript::UpdateTintState);
    healthInfoGroup->PopulateInSlot(Wrestler, SlotMode, Slot);
}

void CharacterBladeScript::ClearMarks() {
    ShowRPSBoost(false);
    ShowRPSBuffAndNerf({});
    RecolorSlices(false, false);
    SetPortraitTint(Color::White());
    rim->GetObject().SetActive(false);
}

void CharacterBladeScript::ShowWrestler() {
    const SharedSpritesHolder& sprites = *SharedSpritesHolder::Instance();
    const WrestlerData& form = *Wrestler->Form;
    ShowPortrait(portrait, IsMiniMode ? Wrestler->PortraitTextureODL() : Wrestler->Look().PortraitTextureBig);
    border->SetSprite(sprites.GetRarityFrameSprite(form.Rarity));
    ClassIcon->SetSprite(sprites.GetClassIcon(Wrestler->GetMainGemType()));
    SetEarnedStars(*stars, form.Rarity);
    nameLabel->SetText(form.Name());
    val_GearLevel->SetText(std::to_string(Wrestler->GearLevel));
    weaponIcon->SetActive(Wrestler->GetEquippedWeapon() != nullptr);
    ShowMovePips();

    const MatchMode mode = RosterContext::GetPreMatchMode();
    const auto boosts = BoostDataManager::Instance().GetActiveBoosts(form, mode);
    BoostedIcon->SetActive(BoostDataManager::IsIndividualBoostActive(boosts));
    // Kept for the tooltip that OnClickBoostInfo opens, so that its text belongs to the same
    // boosts as the icon.
    boostDescription = BoostDataManager::GetBoostsDescription(boosts);
    FeudsDeadGroup->SetActive(mode == MatchMode::FF && Wrestler->isDefeatedFF());
}

// Pips and moves are matched by index. With four pips and three moves the last pip is hidden;
// moves beyond the pips are not shown.
void CharacterBladeScript::ShowMovePips() {
    const std::vector<AbilityPtr>& moves = Wrestler->moves.AbilitySet;
    for (size_t index = 0; index < MovePips.size(); ++index) {
        const AbilityItem* move = index < moves.size() ? moves[index].get() : nullptr;
        MovePips[index]->GetObject().SetActive(move != nullptr);
        if (move) MovePips[index]->SetSprite(SharedSpritesHolderDW::Instance()->GetGemSprite(move->Form->CostType));
    }
}

void CharacterBladeScript::ShowEmptySlot() {
    const LineupHost* host = LineupHost::Find();
    // Populate has just shown this group for the empty slot; if the host reports that it is
    // joined, the group is hidden again.
    UnsetGroup->SetActive(!host || !host->IsJoined());
    // The host's requirement for the slot counts only on the prep screen, not for an opponent, and
    // only if Populate brought none. Otherwise SuperStarID is used; it may be empty, and then the
    // call just clears the old marks before the groups are added.
    const bool asksHost = host && !IsOpponent && SlotMode == WrestlerSlotMode::PrepScreen && fightCardReqData.IsEmpty();
    ShowRequiredInfo(asksHost ? host->GetSlotRequirement(Slot) : fightCardReqData.SuperStarID, true);
    for (const std::string& id : fightCardReqData.EraGroupIDs) ShowRequiredInfo(id, false);
}

// Looks the id up as a group, then as a single form, then as an era or stable, and the first table
// that knows it wins; an unknown id adds nothing. Only the first call for a slot may reset, since
// requirementIconsSet counts on over the later calls to give each id the next free icon.
void CharacterBladeScript::ShowRequiredInfo(std::string_view stableOrWrestlerID, bool reset) {
    if (reset) {
        requirementIconsSet = 0;
        for (const Ref<Image>& icon : RequirmentIcons) icon->GetObject().SetActive(false);
        requiredStars->GetObject().SetActive(false);
        requiredPortrait->GetObject().SetActive(false);
        plusMark->SetActive(!IsOpponent);
    }
    if (stableOrWrestlerID.empty()) return;
    if (const SSGroupData* group = SSGroupDataManager::Instance().GetData(stableOrWrestlerID, AllowNull))
        return ShowRequiredWrestler(group->PortraitTextureBig);
    if (const WrestlerData* form = WrestlerDataManager::Instance().GetData(stableOrWrestlerID, AllowNull))
        return ShowRequiredWrestler(form->SSGroup->PortraitTextureBig);

    const EraAndStableData* row = EraAndStableDataManager::Instance().GetData(stableOrWrestlerID, AllowNull);
    if (!row) return;
    if (row->ID.starts_with("Rarity")) {
        // The number after the last underscore is the rarity, so an id such as Rarity_4 shows the
        // stars of rarity 4.
        SetRarityStars(*requiredStars, std::atoi(row->ID.c_str() + row->ID.rfind('_') + 1));
        requiredStars->GetObject().SetActive(true);
    } else if (requirementIconsSet < std::ssize(RequirmentIcons)) {
        const Ref<Image> icon = RequirmentIcons[requirementIconsSet++];
        icon->GetObject().SetActive(true);
        WrestlerDisplay::LoadEraIconFromODL(*row, icon);
    }
}

void CharacterBladeScript::ShowRequiredWrestler(const std::string& portraitPath) {
    requiredPortrait->GetObject().SetActive(true);
    ShowPortrait(requiredPortrait, portraitPath);
}

// An injury outranks missing health. The fade starts only when the state differs from the stored
// one, so repeated signals do not restart it.
void CharacterBladeScript::UpdateTintState() {
    if (!Wrestler) return;
    const bool isHurt = Wrestler->GetCurrentHP() < Wrestler->HP();
    const TintState state = Wrestler->IsInjured() ? TintState::Red : isHurt ? TintState::Dim : TintState::Normal;
    if (std::exchange(tintState, state) != state)
        TweenColor::Begin(portrait->GetObject(), tintSeconds, GetTintColor(state));
}

// Matched by UniqueId, not by pointer, so an update that comes as another object is recognised and
// replaces the one held. An opponent's card ignores the player's data. The counts, the rim and the
// slices that a screen has set stay as they are.
void CharacterBladeScript::OnWrestlerUpdated(const WrestlerPtr& updated) {
    if (IsOpponent || !Wrestler || Wrestler->UniqueId != updated->UniqueId) return;
    Wrestler = updated;
    ShowWrestler();
    healthInfoGroup->PopulateInSlot(Wrestler, SlotMode, Slot);
}

// Each opponent is tested in both directions, so the two counts are separate: beating two of three
// and losing to one shows the first mark with a 2 and the second without a number. No opponents,
// or a card without a wrestler, hides both.
void CharacterBladeScript::ShowRPSBuffAndNerf(std::span<const WrestlerPtr> opponents) {
    int beaten = 0;
    int stronger = 0;
    for (const WrestlerPtr& opponent : opponents) {
        if (!Wrestler || !opponent) continue;
        beaten += RPS::IsStrongAgainst(*Wrestler->Form, *opponent->Form);
        stronger += RPS::IsStrongAgainst(*opponent->Form, *Wrestler->Form);
    }
    ShowCount(*RPSBuffIcon, *RPSBuffNumText, beaten);
    ShowCount(*RPSNerfIcon, *RPSNerfNumText, stronger);
}

void CharacterBladeScript::ShowRPSBoost(bool isOn) {
    ClassIconBoost->SetActive(isOn);
}

void CharacterBladeScript::ShowRPSPopup() {
    UIManager::Instance()->QueuePush("all_rps_popup");
}

void CharacterBladeScript::RecolorFrame(Color color) {
    rim->GetObject().SetActive(true);
    rim->SetColor(color);
}

void CharacterBladeScript::RecolorSlices(bool showLeft, bool showRight) {
    leftSlice->GetObject().SetActive(showLeft);
    rightSlice->GetObject().SetActive(showRight);
    for (const Ref<Image>& slice : {leftSlice, rightSlice}) slice->SetColor(IsOpponent ? opoColor : heroColor);
}

void CharacterBladeScript::SetPortraitTint(Color color) {
    portrait->SetTint(color);
}

// Besides the card itself this reaches the buttons inside it, inactive ones too, so that one shown
// later already has the right state.
void CharacterBladeScript::SetButtonsInteractable(bool interactable) {
    SetTappable(*this, interactable);
    for (const Ref<Button>& button : GetObject().GetComponentsInChildren<Button>(Inactive::Include))
        button->SetEnabled(interactable);
}

// Spreads the starts of the cards over totalTime. With an initial delay of 0.2, a total of 0.6 and
// three siblings, they start at 0.2, 0.4 and 0.6. The max keeps a count of zero from dividing by
// zero.
void CharacterBladeScript::StaggerReveal(float initialDelay, float totalTime, int siblingIndex, int numSiblings) {
    const float delay = initialDelay + siblingIndex * totalTime / std::max(numSiblings, 1);
    for (const Ref<UITweener>& tween : revealTween->GetTweens()) tween->delay = delay;
    revealTween->Play();
}

// At most one answer is given: onClickBlade wins over onClickWrestler, and the default comes only
// if neither is set and the card allows it.
void CharacterBladeScript::OnClickButton() {
    HealthInfoGroup::CloseAllHealthPopups();
    if (onClickBlade) return onClickBlade();
    if (onClickWrestler) return onClickWrestler(this, Wrestler);
    if (isDefaultClickEnabled) DefaultClick();
}

// An opponent's card does nothing. An empty slot goes straight to the replacement, as there is
// nobody to modify; a filled one offers both.
void CharacterBladeScript::DefaultClick() {
    using ButtonColor = NewButtonContext::ButtonColor;
    if (IsOpponent) return;
    if (!Wrestler) return OnClickReplace();
    SimplePopupController::Instance()->ShowNewContext(
        GetTransform().GetPosition(),
        {{"!!BUTTON_REPLACE", Callback<>(this, &CharacterBladeScript::OnClickReplace), ButtonColor::Orange},
         {"!!BUTTON_MODIFY", Callback<>(this, &CharacterBladeScript::OnClickManage), ButtonColor::Green}});
}

void CharacterBladeScript::OnClickReplace() {
    LineupHost* host = LineupHost::Find();
    // In a fight card hub the choice runs through FightCardSelectWrestler; any other host is told
    // which slot to book.
    if (host) host->IsFightCardHub() ? FightCardSelectWrestler() : host->OnBookButtonPressed(Slot);
}

void CharacterBladeScript::OnClickManage() {
    LineupHost* host = LineupHost::Find();
    // Without a host the character hub opens at once; with one, BeginTransition must agree first.
    if (!Wrestler || (host && !host->BeginTransition())) return;
    IRosterHub::OpenCharacterHub(Wrestler, PanelFromEnum::PVE);
}

void CharacterBladeScript::OnClickWeapon() {
    if (const WeaponPtr weapon = Wrestler ? Wrestler->GetEquippedWeapon() : nullptr)
        ToolTip::ShowTemplate(*weaponIcon, "frontEnd_weapon_tooltip", ScreenInfo().Add("weapon", weapon));
}

void CharacterBladeScript::OnClickMovesInfo() {
    if (!Wrestler) return;
    ToolTip::ShowTemplate(GetObject(), "frontEnd_moves_tooltip",
                          ScreenInfo().Add("wrestler", Wrestler).Add("onConsumables", true));
}

void CharacterBladeScript::OnClickBoostInfo() {
    ToolTip::Show(*BoostedIcon, boostDescription);
}
