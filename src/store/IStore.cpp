#include "store/IStore.h"

#include <fmt/format.h>

#include "core/text/FillText.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/CountdownTexts.h"
#include "profile/tables/CurrencyData.h"
#include "ui/framework/popups/SimplePopupController.h"

void IStore::StartUpsell(const UpsellJob& job, Completion bought) {
    GRResourceData& inventory = GRResourceData::Current();
    const std::string icon =
        fmt::format("<sprite=\"{}\">", CurrencyDataManager::Instance().GetData(job.currencyId)->IconTexture);
    std::string body =
        FillText("!!UPSELL_LACKING", {icon, job.amountCost, inventory.GetCurrencyAmount(job.currencyId)});

    const int secondsToHeart = job.currencyId == "HealthPack" ? inventory.Timers.GetTimeToRefillHealthPack() : 0;
    if (secondsToHeart > 0)
        body += "\n" + FillText("!!UPSELL_NEXT_HEART", {CountdownTexts::BuildSeasonDaysString(secondsToHeart)});

    SimplePopupController::Instance()->ShowMessage(job.popupTitle.empty() ? "!!TOO_DEAR_TITLE" : job.popupTitle, body);
    bought.Fail();
}
