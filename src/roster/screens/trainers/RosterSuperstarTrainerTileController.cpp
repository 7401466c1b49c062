/*
 * Draws one trainer slot and carries the player's taps from choosing a trainer to the server
 * request. Populate has to run first, as it stores the shared choices, the index and the callback
 * that the handlers use. A choice changes only the shared choices and is reported with false;
 * setting or removing a trainer goes through a warning or prompt to Pay and Send, and is reported
 * with true once the server accepts. GetChanges picks between setting and removing by whether the
 * slot is unconfirmed, so both paths share the same payment code.
 */
#include "roster/screens/trainers/RosterSuperstarTrainerTileController.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/account/PlayerSettings.h"
#include "profile/tables/CurrencyData.h"
#include "roster/UpgradePrompts.h"
#include "roster/UpgradeRequests.h"
#include "roster/tiles/TrainerTiles.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using Slot = RosterSuperstarTrainerTileController;

std::string DescribePrice(const TrainerChanges::Price& price) {
    // A free price returns before the currency lookup, so it needs no valid currency id.
    if (price.amount < 1) return QelLocalization::Get("!!FREE");
    return fmt::format("<sprite=\"{}\"> {}", CurrencyDataManager::Instance().GetData(price.currencyId)->IconTexture,
                       QelLocalization::GetFormattedNumber(price.amount));
}

}  // namespace

COMPONENT(RosterSuperstarTrainerTileController);

void Slot::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, emptySlotButton, setButton, title, cost, wrestlerTile, lockedSlot, unsetButton);
    ACTIONS(f, OnClickSlot, OnClickSet, OnClickUnset);
}

void Slot::Populate(std::shared_ptr<TrainerChoices> slots, int slotIndex, Callback<bool> onChanged) {
    // The slot shares this object with its owner, so a trainer chosen here is visible there. The
    // slot does not redraw itself after a change: whoever receives the callback has to call
    // Populate again.
    choices = std::move(slots);
    index = slotIndex;
    changed = onChanged;

    const TrainerChoices::State state = choices->GetState(index);
    const bool isFilled = state == TrainerChoices::State::Filled;
    // Slots are counted from 0 and shown from 1, so index 0 reads as trainer 1.
    title->SetText(FillText("!!TRAINERS_TRAINER", {index + 1}));
    emptySlotButton->SetActive(state == TrainerChoices::State::Empty);
    lockedSlot->SetActive(state == TrainerChoices::State::Locked);
    wrestlerTile->GetObject().SetActive(isFilled);
    setButton->SetActive(choices->IsUnconfirmed(index));
    // A filled slot offers either to set or to remove, never both: an unconfirmed trainer can be
    // set, a confirmed one removed.
    unsetButton->SetActive(isFilled && !choices->IsUnconfirmed(index));
    // GetChanges is asked for a price only when there is a trainer whose setting or removal could
    // cost something.
    cost->SetText(isFilled ? DescribePrice(GetChanges().GetPrice()) : "");
    if (!isFilled) return;

    const WrestlerPtr trainer = choices->GetSelectedTrainer(index);
    wrestlerTile->TileMode = WrestlerTileMode::TrainerBuild;
    wrestlerTile->Populate(trainer);
    // This follows the tile's Populate so that the override is applied last.
    wrestlerTile->OverrideTalent(trainer->Talent());
    wrestlerTile->SetRarityGroup(false);
}

/// The changes that the slot's plate stands for.
TrainerChanges Slot::GetChanges() const {
    // Worked out anew on each call, so the price on the plate, the price in the prompt and the
    // request follow the same rule.
    return choices->IsUnconfirmed(index) ? choices->GetChangesToSet(index) : choices->GetChangesToUnset(index);
}

void Slot::OnClickSlot() {
    switch (choices->GetState(index)) {
    case TrainerChoices::State::Locked:
        SimplePopupController::PlayErrorSound();
        return ToolTip::Explain(*lockedSlot, "!!TRAINERS_SLOT_REQUIREMENT");
    case TrainerChoices::State::Empty: return OpenSelectScreen();
    case TrainerChoices::State::Filled:
        // A tap on a filled slot does not replace the trainer at once; it opens a menu at the
        // tile, whose button leads to the same selection screen as an empty slot.
        return SimplePopupController::Instance()->ShowNewContext(
            wrestlerTile->GetTransform().GetPosition(),
            {{"!!BUTTON_REPLACE", Callback<>(this, &Slot::OpenSelectScreen), NewButtonContext::ButtonColor::Orange}});
    }
}

void Slot::OpenSelectScreen() {
    UIManager::Instance()->QueuePush("frontEnd_ss_trainers_select",
                                     ScreenInfo()
                                         .Add("wrestler", choices->GetTrainee())
                                         .Add("trainer", choices->GetSelectedTrainer(index))
                                         .Add("onSelected", Callback<WrestlerPtr>(this, &Slot::OnTrainerSelected)));
}

void Slot::OnTrainerSelected(WrestlerPtr trainer) {
    // Nothing is sent or paid yet. The trainer remains a choice until OnClickSet leads to a
    // successful Send.
    choices->Choose(index, trainer);
    changed(false);
}

void Slot::OnClickSet() {
    // Setting is a chain in which each step hands the next one over as a callback: this warning,
    // then WarnOfNoEffect, then Pay. Declining a step means the rest does not run.
    UpgradePrompts::Warn(DisableWarningType::SetTrainer, "!!TRAINERS_SET_TITLE", "!!TRAINERS_SET_CONFIRM",
                         {this, &Slot::WarnOfNoEffect});
}

void Slot::WarnOfNoEffect() {
    const WrestlerItem& trainer = *choices->GetSelectedTrainer(index);
    const WrestlerItem& trainee = *choices->GetTrainee();
    // A trainer whose buffs do something for this trainee needs no second warning.
    if (TrainerBuffs::GetBuffEffectiveness(trainer, trainee)) return Pay();
    UpgradePrompts::Warn(
        DisableWarningType::SetNoBuffEffectTrainer, "!!TRAINER_WARNING_NOBUFF",
        FillText("!!TRAINER_WARNING_NOBUFF_DESC", {{"ss1", trainer.Form->Name()}, {"ss2", trainee.Form->Name()}}),
        {this, &Slot::Pay});
}

void Slot::OnClickUnset() {
    const WrestlerPtr trainer = choices->GetSelectedTrainer(index);
    // The pointer and the 1 form a one-element view of the local variable, so the list covers just
    // the trainer being removed.
    const std::string buffs = ListBuffDescriptions(TrainerChoices::GetBuffsForTrainers({&trainer, 1}));
    const TrainerChanges::Price price = GetChanges().GetPrice();
    SimplePopupController::Instance()->ShowPrompt(
        {.title = "!!TRAINERS_UNSET_TITLE",
         .body = FillText("!!TRAINERS_UNSET_CONFIRM", {{"superstar", trainer->Form->Name()}, {"buffs", buffs}}),
         .positiveCallback = Callback<>(this, &Slot::Pay),
         .buttonText = "!!TRAINERS_UNSET",
         .noButtonText = "!!BUTTON_CANCEL",
         .cost = PopupData::Cost{price.currencyId, price.amount}});
}

void Slot::Pay() {
    const TrainerChanges::Price price = GetChanges().GetPrice();
    // The request starts only from this callback, once the price can be met.
    UpgradePrompts::WhenAffordable(price.currencyId, price.amount, {this, [this] { StartRoutine(Send()); }});
}

Routine Slot::Send() {
    // The changes are read again here and not carried over from Pay, so the slot's choice must
    // stay the same between the two.
    const ServerOp op = UpgradeRequests::UpdateTrainers(GetChanges());
    co_await op->SendAndBlock();
    // After a refusal the owner hears nothing, and the slot stays as it was drawn.
    if (op->succeeded) changed(true);
}
