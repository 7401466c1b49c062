/*
 * Draws a currency reward on a card and decides whether a tap describes it. Populate fills the
 * icon and the amount, then sets the callback and the tappable state from the same condition. A
 * tap runs OnClick, which calls OnClickCallback.
 */
#include "inventory/tiles/CurrencyTileScript.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/ItemIcons.h"
#include "inventory/tiles/ItemInfo.h"
#include "profile/PlayerInfoScript.h"
#include "roster/tiles/TileButton.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

void FillSample(CurrencyTileScript& tile) {
    tile.Populate(RewardEntry("SoftCurrency", 12000), {});
}

}  // namespace

SCREEN("reward_currency_tile", CurrencyTileScript, FillSample);

void CurrencyTileScript::Describe(Fields& f) {
    RewardTile::Describe(f);
    FIELDS(f, icon, amount);
    ACTIONS(f, OnClick);
}

void CurrencyTileScript::Populate(const RewardEntry& newReward, const RewardTileOptions& options) {
    RewardTile::Populate(newReward, options);
    ItemIcons::LoadTileIcon(icon, newReward);
    amount->SetText(ItemInfo::FormatCount(newReward));
    // The text is written in any case, so a later ShowCurrencyText(true) reveals the right amount.
    ShowCurrencyText(newReward.ItemRewarded.Currency && options.currencyMode == CurrencyTileMode::WithAmount);

    // This is false only for a gacha reveal that does not ask for the popup.
    const bool isDescribed = options.showInvPopup || !options.isGachaReveal;
    // Each Populate replaces the callback, so a caller that wants its own must set it afterwards.
    OnClickCallback = {};
    if (isDescribed) OnClickCallback = {this, &CurrencyTileScript::OnClickDefault};
    ButtonActive(isDescribed);
}

void CurrencyTileScript::ShowCurrencyText(bool show) {
    amount->GetObject().SetActive(show);
}

void CurrencyTileScript::ButtonActive(bool isActive) {
    SetTappable(*this, isActive);
}

void CurrencyTileScript::OnClick() {
    OnClickCallback(this);
}

void CurrencyTileScript::OnClickDefault(Ref<CurrencyTileScript>) {
    ItemInfo::Show(GetReward(), GetObject());
}
