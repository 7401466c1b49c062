/*
 * Checks the player's diamonds before asking. Too few lead to an upsell for the same cost, and
 * enough lead to a prompt with the price and the balance.
 */
#include "store/PurchasePrompt.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/util/Strings.h"
#include "engine/base/WhenDone.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "store/Upsell.h"
#include "ui/framework/popups/SimplePopupController.h"

void PurchasePrompt::Show(PopupButtonCallback agreed) const {
    const int held = GRResourceData::Current().HardCurrency();
    // Holding exactly the price is enough: with a cost of 20, 19 diamonds lead to the upsell and
    // 20 to the prompt.
    if (held < cost) {
        const UpsellJob job{.currencyId = CurrencyIds::HardCurrency,
                            .amountCost = cost,
                            .actionText = actionText,
                            .analytics = analytics};
        // The purchase itself counts as agreement, so `agreed` runs without a second question.
        return job.Start(WhenDone(agreed));
    }
    const auto write = [](int amount) { return FillText("!!DIAMOND_AMOUNT", {amount}); };
    SimplePopupController::Instance()->ShowPrompt(
        {.title = title,
         .body = ReplaceAll(QelLocalization::Get(question), "<val1>", write(cost)) + "\n\n" +
                 FillText("!!NAMED_VALUE", {QelLocalization::Get("!!YOU_HAVE"), write(held)}),
         .positiveCallback = std::move(agreed),
         .cost = PopupData::Cost{CurrencyIds::HardCurrency, cost}});
}
