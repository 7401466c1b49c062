#include "store/Upsell.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/base/Log.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "store/StoreConfirmModals.h"
#include "store/offers/OffersDataManager.h"
#include "store/screens/confirm/StoreDialog.h"
#include "store/tables/ItemParams.h"
#include "store/tables/StoreData.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using Cost = UpsellJob::Cost;

int CountHeld(const std::string& currencyId) {
    return GRResourceData::Current().GetCurrencyAmount(currencyId);
}

int CountMissing(const Cost& cost) {
    return cost.amount - CountHeld(cost.currencyId);
}

/// Whole packs that make up for what is missing. It has no package if nothing converts into that currency.
StoreOrder FindConversion(const Cost& cost) {
    // The packages of shards belong to the season store's offers.
    if (RewardEntry(cost.currencyId, 1).IsCharacterShard()) return {};
    const int missing = CountMissing(cost);
    const StoreData* package = ItemParams::GetUpsellForCurrency(cost.currencyId, missing);
    if (!package || package->CurrencyConvertFrom == StoreData::realMoney) return {};
    return {package, package->GetToAmountInSmallestMultiple(missing)};
}

void TellWhatIsLacking(const Cost& cost) {
    const std::string icon = fmt::format("<sprite=\"{}\">", RewardEntry(cost.currencyId, 1).GetIconPath());
    SimplePopupController::Instance()->ShowMessage(
        "!!TOO_DEAR_TITLE", FillText("!!UPSELL_LACKING", {icon, cost.amount, CountHeld(cost.currencyId)}));
}

/// One dialog shows one price, so it takes the conversions that are paid in the same currency as the first.
std::vector<StoreOrder> ListConversions(const std::vector<Cost>& lacking) {
    std::vector<StoreOrder> orders;
    for (const Cost& cost : lacking) {
        const StoreOrder order = FindConversion(cost);
        if (order.package &&
            (orders.empty() || order.package->CurrencyConvertFrom == orders[0].package->CurrencyConvertFrom))
            orders.push_back(order);
    }
    return orders;
}

/// The first of the smallest that bring enough for money. It has no package if none does.
StoreOrder ChooseSmallest(const std::vector<StoreOrder>& orders, const std::string& currencyId, int missing) {
    StoreOrder best;
    for (const StoreOrder& order : orders) {
        const bool isSold = order.package && order.IsForMoney() && !order.package->ProductID_Google.empty();
        const bool isEnough = isSold && order.package->CurrencyConvertTo == currencyId && order.amount >= missing;
        if (isEnough && (!best.package || order.amount < best.amount)) best = order;
    }
    return best;
}

StoreOrder FindOffer(const std::string& currencyId, int missing) {
    std::vector<StoreOrder> offers;
    for (const OfferPtr& offer : OffersDataManager::Instance()->GetActiveOffers()) {
        // An offer with goods of its own does not grant the currency of its package.
        if (offer->bonuses.empty() || offer->ContainsItemIdWithAmount(currencyId, missing))
            offers.push_back(StoreOrder::Of(offer));
    }
    return ChooseSmallest(offers, currencyId, missing);
}

void OpenPackPopup(const std::string& currencyId, std::string detail, StoreOrder order, Completion bought,
                   const ProposalContext& context) {
    const std::string title =
        FillText("!!GACHA_NOT_ENOUGH_CURRENCY", {{"currency", RewardEntry(currencyId, 1).DisplayName()}});
    StoreDialog::Open("frontEnd_store_pack_popup",
                      ScreenInfo().Add("title", title).Add("detail", detail).Add("order", order), bought, {context});
}

}  // namespace

// Each purchase is followed by a new count, because a conversion may use up what another part of the price needs.
void UpsellJob::Start(Completion bought) const {
    std::vector<Cost> lacking = furtherCosts;
    lacking.insert(lacking.begin(), {currencyId, amountCost});
    std::erase_if(lacking, [](const Cost& cost) { return CountMissing(cost) <= 0; });
    if (lacking.empty()) return bought.Done();
    for (const Cost& cost : lacking) {
        if (CurrencyDataManager::Instance().GetData(cost.currencyId, AllowNull)) continue;
        Log::Warning("The price is in \"{}\", which is no currency", cost.currencyId);
        SimplePopupController::Instance()->ShowMessage("!!PURCHASE_NO_PRODUCTS_TITLE", "!!PURCHASE_NO_PRODUCTS_BODY");
        return bought.Fail();
    }
    if (const auto unsold = std::ranges::find_if_not(lacking, Upsell::IsSold); unsold != lacking.end()) {
        TellWhatIsLacking(*unsold);
        return bought.Fail();
    }

    const Completion countAgain(
        [job = *this, bought](Outcome outcome) { outcome == Outcome::Done ? job.Start(bought) : bought.Fail(); });
    const std::vector<StoreOrder> orders = ListConversions(lacking);
    if (orders.empty())
        return Upsell::OfferForMoney(lacking[0].currencyId, CountMissing(lacking[0]), actionText, countAgain,
                                     analytics);
    StoreConfirmModals::ShowConvertConfirmModal({orders, popupTitle, adPlacement, CountMissing(lacking[0])}, countAgain,
                                                {analytics});
}

bool Upsell::IsSold(const Cost& cost) {
    return cost.currencyId == CurrencyIds::HardCurrency || cost.currencyId == CurrencyIds::SoftCurrency ||
           FindConversion(cost).package || FindOffer(cost.currencyId, CountMissing(cost)).package;
}

void Upsell::OfferForMoney(const std::string& currencyId, int missing, std::string actionText, Completion bought,
                           const ProposalContext& context) {
    if (currencyId == CurrencyIds::HardCurrency) return ShowCashPackOffer(missing, actionText, bought, context);
    if (currencyId == CurrencyIds::SoftCurrency) return ShowGoldUpsell(missing, bought, context);
    if (FindOffer(currencyId, missing).package) return ShowCurrencyOffer(currencyId, missing, bought, context);
    SimplePopupController::PlayErrorSound();
    UIManager::Instance()->QueuePush("simplePopup_hardCurrency");
    bought.Fail();
}

void Upsell::ShowCashPackOffer(int missing, std::string actionText, Completion bought, const ProposalContext& context) {
    std::vector<StoreOrder> packs;
    for (const StoreData* package :
         StoreDataManager::Instance().GetActiveDataForCurrencyStore(QZUtils::ServerTimeUtc()))
        packs.push_back(StoreOrder::Of(*package));
    const std::string detail = FillText("!!CURRENCY_NEED_CASH_PROMPT", {missing, QelLocalization::Get(actionText)});
    OpenPackPopup(CurrencyIds::HardCurrency, detail, ChooseSmallest(packs, CurrencyIds::HardCurrency, missing), bought,
                  context);
}

void Upsell::ShowCurrencyOffer(const std::string& currencyId, int missing, Completion bought,
                               const ProposalContext& context) {
    const std::string detail =
        FillText("!!BUY_MORE_TO_COMPLETE", {{"currency1", RewardEntry(currencyId, 1).DisplayName()}});
    OpenPackPopup(currencyId, detail, FindOffer(currencyId, missing), bought, context);
}

void Upsell::ShowGoldUpsell(int missing, Completion bought, const ProposalContext& context) {
    UIManager::Instance()->QueuePush(
        "frontEnd_store_goldupsell",
        ScreenInfo().Add("amountReq", missing).Add("bought", bought).Add("context", context));
}
