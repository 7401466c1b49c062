/*
 * Answers an upsell with a message instead of a sale: it says what the player lacks, adds the wait
 * for the next heart where there is one, and always fails the completion.
 */
#include "store/IStore.h"

#include <fmt/format.h>

#include "core/text/FillText.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/CountdownTexts.h"
#include "profile/tables/CurrencyData.h"
#include "ui/framework/popups/SimplePopupController.h"

void IStore::StartUpsell(const UpsellJob& job, Completion bought) {
    GRResourceData& inventory = GRResourceData::Current();
    // The icon goes into the text as a sprite tag, and the currency must have a row in the table,
    // as the result is dereferenced unchecked.
    const std::string icon =
        fmt::format("<sprite=\"{}\">", CurrencyDataManager::Instance().GetData(job.currencyId)->IconTexture);
    const int held = inventory.GetCurrencyAmount(job.currencyId);
    const bool isHeart = job.currencyId == "HealthPack";
    const bool isBooster = ConsumableDataManager::Instance().GetFromCurrencyId(job.currencyId) != nullptr;
    const char* lack = "!!UPSELL_LACKING";
    // The special texts are for a player with none left. With 1 heart held and 2 needed, the
    // general text stays.
    if (held == 0 && isHeart) lack = "!!UPSELL_NO_HEART";
    if (held == 0 && isBooster) lack = "!!UPSELL_NO_BOOSTER";
    std::string body = FillText(lack, {icon, job.amountCost, held});

    const int secondsToHeart = isHeart ? inventory.Timers.GetTimeToRefillHealthPack() : 0;
    if (secondsToHeart > 0)
        body += "\n" + FillText("!!UPSELL_NEXT_HEART", {CountdownTexts::BuildSeasonDaysString(secondsToHeart)});

    SimplePopupController::Instance()->ShowMessage(job.popupTitle.empty() ? "!!TOO_DEAR_TITLE" : job.popupTitle, body);
    bought.Fail();
}
