#include "store/screens/confirm/StoreDialog.h"

#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/inventory/GRResourceData.h"
#include "store/purchase/GRIAPManager.h"
#include "store/tables/StoreData.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/parts/PricePlate.h"

void StoreDialog::Open(std::string_view shortName, ScreenInfo info, Completion bought, const PurchaseOrigin& origin) {
    if (UIManager::Instance()->IsOpen(shortName)) return bought.Fail();
    UIManager::Instance()->QueuePush(shortName, info.Add("bought", bought).Add("origin", origin));
}

void StoreDialog::Describe(Fields& f) {
    PopupContentScreen::Describe(f);
    FIELDS(f, buyButton, priceNote, strikeLine);
    ACTIONS(f, OnClickBuy);
}

Routine StoreDialog::PushRoutine(ScreenInfo info) {
    origin = info.TryGet<PurchaseOrigin>("origin");
    bought = info.TryGet<Completion>("bought");
    // The history keeps the parameters, and with them it would keep the caller waiting after a scene change.
    if (info.KeyExists("bought")) info.Replace("bought", Completion());

    // A dialog that is wanted again while it leaves is used again.
    orders.clear();
    sale = {};
    Populate(info);
    ShowPrice();
    GRResourceData::Current().onProcessInventoryUpdate.Connect(this, [this](bool) { RefreshPrice(); });
    // An earlier purchase that arrives instead may be the same one, which is not offered again.
    GRIAPManager::Instance()->onCurrencyRewarded.Connect(this, [this](bool isNew) {
        if (!isNew && IsBuying() && !IsClosing()) CloseScreen();
    });
    for (const StoreOrder& order : orders) {
        order.TrackProposal(ProposalActionType::open, origin);
        if (!order.IsForMoney()) continue;
        GRIAPManager::Instance()->GetProductInfoWithCallback(order.package->ProductID_Google,
                                                             Completion(this, [this](Outcome) { RefreshPrice(); }));
    }
    co_await PopupContentScreen::PushRoutine(info);
}

Routine StoreDialog::PopRoutine() {
    if (!sale.isPaid) {
        for (const StoreOrder& order : orders) order.TrackProposal(ProposalActionType::decline, origin);
    }
    Checkout::Conclude(sale, bought);
    co_await PopupContentScreen::PopRoutine();
}

void StoreDialog::Back() {
    if (!IsBuying()) PopupContentScreen::Back();
}

void StoreDialog::ShowPrice() {
    buyButton->GetObject().SetActive(!orders.empty());
    if (orders.empty()) return priceNote->SetText("");
    const StoreOrder& first = orders.front();
    first.ShowPrice(*buyButton);
    strikeLine->SetActive(first.IsForMoney());
    if (first.IsForMoney()) return priceNote->SetText(first.GetOriginalPriceText());

    const RewardEntry currency(first.package->CurrencyConvertFrom, 1);
    const int held = GRResourceData::Current().GetCurrencyAmount(currency.GetItemID());
    int cost = 0;
    for (const StoreOrder& order : orders) cost += order.GetCost();
    buyButton->SetPrice(currency.GetItemID(), cost, held >= cost);
    priceNote->SetText(FillText("!!OUT_OF_MOVES_BALANCE", {currency.GetIconPath(), held}));
}

// The price of what has just been paid for must not turn red on the closing dialog.
void StoreDialog::RefreshPrice() {
    if (!IsBuying() && !IsClosing()) ShowPrice();
}

void StoreDialog::OnClickBuy() {
    if (!IsBuying() && !IsClosing()) buying = StartRoutine(Buy());
}

Routine StoreDialog::Buy() {
    co_await Checkout::Pay(orders, origin, &sale);
    if (sale.isPaid) {
        co_await Celebrate();
    } else if (orders.size() == 1) {
        co_return ShowPrice();
    }
    // Of several conversions some may have been made, so those are not offered again.
    CloseScreen();
}
