/*
 * Compares a sale's optional dates with the server's clock, afresh on each call.
 */
#include "loot/tables/SaleWindow.h"

#include "core/time/ServerClock.h"

bool SaleWindow::IsOpen() const {
    const DateTime now = QZUtils::ServerTimeUtc();
    // A missing date becomes `now`, which passes its comparison.
    return start.value_or(now) <= now && now <= end.value_or(now);
}

int64_t SaleWindow::GetTimeLeft() const {
    return end ? std::max<int64_t>(QZUtils::EpochTime(*end) - QZUtils::EpochTime(), 0) : 0;
}
