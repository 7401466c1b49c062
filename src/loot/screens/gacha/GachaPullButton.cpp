/*
 * Fills one purchase plate from a pull offer and greys it when nothing can be pulled. Show sets
 * the background, texts, icon, interactivity and discount badge on each call, in both branches of
 * its price case, so a plate can be given a new offer without keeping traces of the last one.
 */
#include "loot/screens/gacha/GachaPullButton.h"

#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/rules/PullOffers.h"
#include "profile/tables/CurrencyData.h"
#include "ui/framework/widgets/UIButtonArtSpawner.h"

COMPONENT(GachaPullButton);

void GachaPullButton::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, plate, percentOff);
}

void GachaPullButton::Show(const PullOffer& offer, bool isFirst, bool isOpen) {
    plate->UpdateButtonBackground(isFirst ? UIButtonAction::Progress : UIButtonAction::Special);
    if (offer.price.currency->ID == MiscParams::DailyGachaCurrencyName()) {
        plate->UpdateButtonName("!!GACHA_OPEN_FREE_BOX");
        plate->UpdateButtonPriceText("!!FREE");
        plate->UpdateButtonPriceIcon(nullptr);
    } else {
        // The caption counts at least 1, so an offer of 0 pulls reads as one pull on a grey plate.
        plate->UpdateButtonName(
            FillText(offer.isClaim ? "!!GACHA_CLAIM_PULLS" : "!!GACHA_BUY_PULLS", {std::max(offer.pulls, 1)}));
        plate->UpdateButtonPriceText(QelLocalization::GetFormattedNumber(offer.price.amount));
        plate->UpdateButtonPriceIconByCurrencyData(offer.price.currency->ID);
    }
    plate->UpdateButtonInteractivity(isOpen && offer.pulls > 0);
    const int percent = offer.price.discountPercent;
    // The label's parent is switched, so what surrounds the text disappears with it at 0 percent.
    percentOff->GetObject().GetParent()->SetActive(percent > 0);
    percentOff->SetText(FillText("!!LIVE_DISCOUNT", {{"Percent", percent}}));
}
