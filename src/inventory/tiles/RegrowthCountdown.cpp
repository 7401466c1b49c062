#include "inventory/tiles/RegrowthCountdown.h"

#include "core/text/FillText.h"
#include "core/time/ServerClock.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/CurrencyManager.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/CountdownTexts.h"
#include "profile/tables/CurrencyData.h"

COMPONENT(RegrowthCountdown);

namespace {

bool IsFull(const CurrencyData& currency) {
    const GRResourceData& inventory = GRResourceData::Current();
    if (currency.ID == CurrencyIds::HealthPack) return inventory.IsHealthPackBankMax();
    if (currency.ID == CurrencyIds::FightCardGenericTicket) return inventory.IsFightTicketBankMax();
    return inventory.GetCurrencyAmount(currency.ID) >= currency.RegenerationMax;
}

/// It is 0 or less when a unit is due.
int GetSecondsToNext(const CurrencyData& currency) {
    RegenerationTimers& timers = GRResourceData::Current().Timers;
    if (currency.ID == CurrencyIds::HealthPack) return timers.GetTimeToRefillHealthPack();
    if (currency.ID == CurrencyIds::FightCardGenericTicket) return RegenerationTimers::GetTimeToRefillFightTickets();
    return timers.GetTimeToRefillRegenerationCurrency(currency.ID, currency.RegenerationTimeInMin);
}

std::string WriteCountdown(const CurrencyData& currency) {
    if (IsFull(currency)) return FillText("!!MAX", {});
    const int seconds = GetSecondsToNext(currency);
    return seconds > 0 ? FillText("!!NEW_IN", {{"timer", CountdownTexts::BuildSeasonDaysString(seconds)}}) : "";
}

}  // namespace

void RegrowthCountdown::Show(const CurrencyData* newCurrency) {
    const bool growsBack = newCurrency && (newCurrency->RegenerationTimeInMin > 0 ||
                                           newCurrency->ID == CurrencyIds::FightCardGenericTicket);
    currency = growsBack ? newCurrency : nullptr;
    Write();
}

// The game asks for a heart that is due wherever the player is, and for anything else while he sees the countdown.
void RegrowthCountdown::OnFrame() {
    constexpr int secondsBetweenRequests = 10;
    if (!currency || shownTime == QZUtils::EpochTime()) return;
    Write();
    const bool isDue = !IsFull(*currency) && GetSecondsToNext(*currency) < 0;
    if (isDue && shownTime % secondsBetweenRequests == 0) CurrencyManager::RefreshAllCurrencyRegenerationTimer();
}

void RegrowthCountdown::Write() {
    shownTime = QZUtils::EpochTime();
    GetComponent<Label>()->SetText(currency ? WriteCountdown(*currency) : "");
}
