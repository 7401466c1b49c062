/*
 * Adds a level's share to the piggy bank and shows a notice of it. Without a running offer it
 * returns early and leaves both the bank and the panel untouched.
 */
#include "battle/screens/results/PiggyBankNotice.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "store/IStore.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(PiggyBankNotice);

void PiggyBankNotice::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, panel, picture, amount, prompt, showTween, showOverfillEvery);
}

void PiggyBankNotice::Fill() {
    const std::optional<PiggyBankOffer> bank = Neighbour<IStore>().GetRunningBankOffer();
    if (!bank) return;
    Neighbour<IStore>().FillPiggyBank();

    // The offer was copied before FillPiggyBank, so the new fill is worked out here. With 90 of
    // 100 and a rate of 10, wasFull is false and isFull is true: the full picture appears together
    // with "+10".
    const bool wasFull = bank->CurrentFill >= bank->FullAmount;
    const bool isFull = bank->CurrentFill + bank->FillRatePerLevel >= bank->FullAmount;
    picture->SetSprite(Sprite::Load(isFull ? "UI/PiggyBank/bank#full" : "UI/PiggyBank/bank"));
    amount->SetText(wasFull ? FillText("!!PIGGY_BANK_UI_LABEL_FULL", {}) : FillText("+{0}", {bank->FillRatePerLevel}));

    // These texts have their number at "{1}".
    if (!isFull) {
        prompt->SetText(FillText("!!OFFERS_SBL_PIGGY_BANK_PROMPT_COLLECT", {"", bank->FillRatePerLevel}));
    } else if (bank->TimesHasBeenFull < 1) {
        prompt->SetText(FillText("!!OFFERS_SBL_PIGGY_BANK_PROMPT_FULL", {"", bank->FullAmount}));
    } else if (bank->TimesHasBeenFull % showOverfillEvery == 0) {
        prompt->SetText(FillText("!!OFFERS_SBL_PIGGY_BANK_PROMPT_OVERFILL", {"", bank->FullAmount}));
    }
    panel->SetActive(true);
    showTween->Play();
}
