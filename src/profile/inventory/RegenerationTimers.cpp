/*
 * Turns stored growth times into seconds left: the time of the last growth plus the period, minus
 * the current time. Only the health packs also act on the result: when their countdown reaches 0,
 * the server is asked to refresh the timers, and the answer stays 0 until a later timestamp is
 * stored. GetTimeUntilMaxHealthPack builds on that countdown, so it can send the same request.
 */
#include "profile/inventory/RegenerationTimers.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "engine/base/Callback.h"
#include "profile/CurrencyManager.h"
#include "profile/EconomyEvents.h"
#include "profile/PlayerInfoScript.h"
#include "profile/tables/CurrencyData.h"

namespace {

/// A label asks for its countdown every frame. If the server does not agree that a pack is due, it is asked no more
/// often than this.
constexpr int leastSecondsBetweenRefreshes = 10;

int GetHealthPackPeriod() {
    const CurrencyData* healthPack = CurrencyDataManager::Instance().GetData(CurrencyIds::HealthPack, AllowNull);
    return healthPack ? healthPack->RegenerationTimeInMin * 60 : 0;
}

// Clamping comes before the narrowing: a time in the past gives 0, and one too far ahead gives the
// largest int instead of wrapping.
int GetSecondsUntil(int64_t time) {
    return static_cast<int>(std::clamp<int64_t>(time - QZUtils::EpochTime(), 0, std::numeric_limits<int>::max()));
}

}  // namespace

uint32_t RegenerationTimers::GetRegenerationCurrencyLastUpdatedTime(std::string_view currencyId) const {
    const auto found = RegenerationCurrencyTimers.find(currencyId);
    return found == RegenerationCurrencyTimers.end() ? 0 : found->second;
}

void RegenerationTimers::UpdateHealthPackUpdatedTime(uint32_t timestamp) {
    // The exchange hands back the old value, so the profile is saved only when the timestamp
    // differs, while the attribute is set on every call.
    if (std::exchange(HealthPackLastUpdated, timestamp) != timestamp) PlayerInfoScript::SaveGR();
    Analytics::SetUserAttributeForRemoteVars("lp.inventory.health_packs", GRResourceData::Current().HealthPack(), true);
}

int RegenerationTimers::GetTimeToRefillHealthPack() {
    const int period = GetHealthPackPeriod();
    if (HealthPackLastUpdated == 0 || period <= 0) return 0;
    // Widened first, because the sum would otherwise be unsigned 32-bit and could wrap. Last grown
    // at 1000 with a period of 600, the wait at 1200 is 400.
    const int wait = GetSecondsUntil(int64_t{HealthPackLastUpdated} + period);
    if (wait == 0) AskForDuePack();
    return wait;
}

void RegenerationTimers::AskForDuePack() {
    // The flag holds back further requests while one is under way, and the time does so after its
    // completion, whatever the outcome was.
    if (isRefreshing || QZUtils::EpochTime() < nextRefreshTime) return;
    isRefreshing = true;
    CurrencyManager::RefreshAllCurrencyRegenerationTimer(Completion(this, [this](Outcome) {
        isRefreshing = false;
        nextRefreshTime = QZUtils::EpochTime() + leastSecondsBetweenRefreshes;
    }));
}

int RegenerationTimers::GetTimeUntilMaxHealthPack() {
    const int nextPack = GetTimeToRefillHealthPack();
    const int missing = GRResourceData::GetHealthPackCapacity() - GRResourceData::Current().HealthPack();
    // The first missing pack takes what is left of the current period and each further one a whole
    // period: with 3 missing, 200 seconds left and a period of 600, that is 200 + 2 * 600 = 1400.
    return missing < 1 ? -1 : nextPack + (missing - 1) * GetHealthPackPeriod();
}

int RegenerationTimers::GetTimeToRefillRegenerationCurrency(std::string_view currencyId, int periodInMinutes) const {
    const int64_t lastGrown = GetRegenerationCurrencyLastUpdatedTime(currencyId);
    if (lastGrown == 0) return 0;
    const int wait = GetSecondsUntil(lastGrown + int64_t{60} * periodInMinutes);
    // 0 already stands for "no timer" here, so a due unit needs a value of its own.
    return wait > 0 ? wait : -1;
}

int RegenerationTimers::GetTimeToRefillFightTickets() {
    return GetSecondsUntil(QZUtils::EpochTime(MiscParams::FightCardTicketRestoreDate()));
}
