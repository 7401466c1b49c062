#include "store/tiles/SaleLabels.h"

#include "core/time/ServerClock.h"
#include "engine/text/Label.h"
#include "store/StoreOrder.h"
#include "store/tables/StoreData.h"
#include "ui/parts/Countdown.h"

void SaleLabels::ShowOnParent(Label& label, const std::string& text) {
    label.SetText(text);
    label.GetObject().GetParent()->SetActive(!text.empty());
}

std::optional<DateTime> SaleLabels::FindEnd(const StoreOrder& order) {
    if (order.offer) return order.offer->GetExpirationTime();
    return order.package->StartDate == zeroDateTime ? std::nullopt : std::optional(order.package->EndDate());
}

bool SaleLabels::ShowCountdown(Countdown& timer, std::optional<DateTime> end) {
    constexpr std::chrono::days longestCountdown(30);
    const bool isShown = end && *end - QZUtils::ServerTimeUtc() <= longestCountdown;
    timer.GetObject().GetParent()->SetActive(isShown);
    if (isShown) timer.Start(*end);
    return isShown;
}
