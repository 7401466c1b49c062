/*
 * Fills one row of a line-up, for the player's side or the opponent's. The card holds the
 * wrestler, and the other methods read him and his side from there, so Populate has to come first.
 * It then shows either the wrestler's texts and buffs or the requirement of the empty position.
 * Later updates of the same wrestler refresh the texts and buffs without filling the card again.
 */
#include "modes/pve/tiles/PVEPrepScreenWrestlerSlot.h"

#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/BoostController.h"
#include "modes/lineup/PreMatch.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/cards/CharacterBladeScript.h"
#include "roster/tiles/info/BattleSuperstarInfoPopupController.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

void FillSample(PVEPrepScreenWrestlerSlot& slot) {
    slot.Populate(SampleRoster::GetWrestler("SS_diva"), false);
    slot.UpdateRPSFX(std::array{SampleRoster::GetWrestler("SS_robot"), SampleRoster::GetWrestler("SS_owl")});
}

}  // namespace

SCREEN("frontEnd_team_slot", PVEPrepScreenWrestlerSlot, FillSample);

void PVEPrepScreenWrestlerSlot::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, Slot, card, WrestlerInfoGroup, BookButton, infoButton, BoostVFX, BuffVFX);
    FIELDS(f, WrestlerName, WrestlerTitle, WrestlerLevel, RequiredInfo, BuffCountText);
    ACTIONS(f, OnClickBook, OnClickSuperstarInfo);
}

void PVEPrepScreenWrestlerSlot::Populate(WrestlerPtr wrestler, bool isOpponent) {
    // The card gets its mode before it is populated, so that it is already set while the card
    // fills itself.
    card->SlotMode = SlotMode;
    card->Populate(std::move(wrestler), isOpponent, Slot);
    card->onClickRPS = {card.Get(), &CharacterBladeScript::ShowRPSPopup};
    GRResourceData::Current().onWrestlerUpdated.Connect(this, &PVEPrepScreenWrestlerSlot::OnWrestlerUpdated);
    // The parameter has been moved from, so the card is asked instead.
    const bool isFilled = card->Wrestler != nullptr;
    WrestlerInfoGroup->SetActive(isFilled);
    infoButton->SetActive(isFilled);
    // Only an empty position on the player's own side tells what it needs. An empty one of the
    // opponent still has its text set below, but the label stays hidden.
    RequiredInfo->GetObject().SetActive(!isFilled && !isOpponent);
    BookButton->SetActive(!isOpponent);
    isFilled ? ShowWrestler() : ShowRequiredInfo();
}

void PVEPrepScreenWrestlerSlot::ShowWrestler() {
    const WrestlerItem& wrestler = *card->Wrestler;
    WrestlerName->SetText(wrestler.Form->Name());
    WrestlerTitle->SetText(wrestler.Form->SSGroup->Title);
    WrestlerLevel->SetText(FillText("!!TILE_LEVEL", {wrestler.Level()}));
    ShowBuffs(wrestler);
}

void PVEPrepScreenWrestlerSlot::ShowBuffs(const WrestlerItem& wrestler) {
    const PlayerType side = card->IsOpponent ? PlayerType::Opponent : PlayerType::User;
    const int fromTrainers = PreMatch::GetBuffCountFromTrainers(side, wrestler);
    BuffVFX->SetActive(fromTrainers > 0);
    BuffCountText->SetText(std::to_string(fromTrainers));
    // The trainers' buffs are taken to be among the preview buffs, so the boost effect needs more
    // than those. With 2 from trainers, 5 previews switch it on and 2 leave it off.
    BoostVFX->SetActive(std::ssize(BoostController::Instance()->GetPreviewBuffs(side, wrestler)) > fromTrainers);
}

void PVEPrepScreenWrestlerSlot::ShowRequiredInfo() {
    // Only the prep screen asks a host for a requirement. In other modes, or without a host, the
    // text stays empty and the label gets the general invitation to pick.
    const LineupHost* host = SlotMode == WrestlerSlotMode::PrepScreen ? LineupHost::Find() : nullptr;
    const std::string required = host ? PreMatch::GetRequirementText(host->GetSlotRequirement(Slot)) : "";
    RequiredInfo->SetText(FillText(required.empty() ? "!!PRE_MATCH_PICK" : "!!WRESTLER_REQUIRED", {required}));
}

void PVEPrepScreenWrestlerSlot::UpdateRPSFX(std::span<const WrestlerPtr> otherSide) {
    if (!card->Wrestler) return;
    // This must run before the next line, which reads the flag that it updates.
    card->Wrestler->UpdateRPSAdvantage(otherSide);
    card->ShowRPSBoost(card->Wrestler->HasRPSAdvantage);
}

void PVEPrepScreenWrestlerSlot::OnWrestlerUpdated(const WrestlerPtr& updated) {
    // The event also reports wrestlers of other rows, which are ignored here.
    if (card->Wrestler == updated) ShowWrestler();
}

void PVEPrepScreenWrestlerSlot::OnClickBook() {
    card->OnClickReplace();
}

void PVEPrepScreenWrestlerSlot::OnClickSuperstarInfo() {
    // The popup hangs under the top screen, and without one nothing opens. Populate hides the info
    // button of an empty position, so a tap on it finds a wrestler on the card.
    auto& popup = UITemplates::RequireTemplateComponent<BattleSuperstarInfoPopupController>("frontEnd_ssinfopopup");
    if (const Ref<UIScreen> screen = UIManager::Instance()->TopScreen())
        Instantiate(popup, screen->GetObject())->Show(card->Wrestler, card->IsOpponent);
}
