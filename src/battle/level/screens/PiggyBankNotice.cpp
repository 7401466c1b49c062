#include "battle/level/screens/PiggyBankNotice.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/save/Saved.h"
#include "store/offers/OffersDataManager.h"
#include "store/rules/StoreSaveData.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(PiggyBankNotice);

void PiggyBankNotice::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, panel, picture, amount, prompt, showTween, showOverfillEvery);
}

void PiggyBankNotice::Fill() {
    const OfferPtr bank = OffersDataManager::Instance()->GetRunningBankOffer();
    if (!bank) return;
    const bool wasFull = bank->IsOfferFull();
    const int timesHasBeenFull = Saved<PiggyBankSaveData>().TimesHasBeenFull;
    OffersDataManager::Instance()->FillPiggyBank();

    const bool isFull = bank->IsOfferFull();
    picture->SetSprite(Sprite::Load(isFull ? "UI/PiggyBank/bank#full" : "UI/PiggyBank/bank"));
    amount->SetText(wasFull ? FillText("!!PIGGY_BANK_UI_LABEL_FULL", {}) : FillText("+{0}", {bank->FillRatePerLevel}));

    // These texts have their number at "{1}".
    if (!isFull) {
        prompt->SetText(FillText("!!OFFERS_SBL_PIGGY_BANK_PROMPT_COLLECT", {"", bank->FillRatePerLevel}));
    } else if (timesHasBeenFull < 1) {
        prompt->SetText(FillText("!!OFFERS_SBL_PIGGY_BANK_PROMPT_FULL", {"", bank->FullAmount()}));
    } else if (timesHasBeenFull % showOverfillEvery == 0) {
        prompt->SetText(FillText("!!OFFERS_SBL_PIGGY_BANK_PROMPT_OVERFILL", {"", bank->FullAmount()}));
    }
    panel->SetActive(true);
    showTween->Play();
}
