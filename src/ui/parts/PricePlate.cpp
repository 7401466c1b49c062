/*
 * Passes caption, price and icon straight on to the button art. Only the caption from the template
 * is kept here, so each price call must set both text and icon to leave nothing of the previous
 * price.
 */
#include "ui/parts/PricePlate.h"

#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "ui/framework/widgets/UIButtonArtSpawner.h"

COMPONENT(PricePlate);

void PricePlate::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, caption, art);
}

void PricePlate::OnCreate() {
    SetCaption(caption);
    SetPriceText("");
}

void PricePlate::SetPrice(std::string_view currencyId, int64_t amount, bool canPay) {
    art->UpdateButtonPriceText(FillText(canPay ? "{0}" : "<color=red>{0}</color>", {amount}));
    const std::string icon = Neighbour<ICurrencyIcons>().GetIconTexture(currencyId);
    // A currency without an icon path clears the icon, or the last currency's would stay beside
    // the new amount.
    icon.empty() ? art->UpdateButtonPriceIcon(nullptr) : art->LoadButtonPriceIcon(icon);
}

void PricePlate::SetPriceText(std::string_view text) {
    art->UpdateButtonPriceText(text);
    art->UpdateButtonPriceIcon(nullptr);
}

void PricePlate::SetCaption(std::string_view keyOrText) {
    art->UpdateButtonName(keyOrText);
}
