#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/base/Object.h"

/// The countdowns of the currencies that grow back. The server does the growing; these only tell when it is due.
/// Stored times are Unix seconds, and the countdowns are seconds from now.
class RegenerationTimers : public Object {
public:
    /// When each currency last grew; 0 while its bank is full.
    std::map<std::string, uint32_t, std::less<>> RegenerationCurrencyTimers;
    /// The same for the health packs, which is also saved.
    uint32_t HealthPackLastUpdated = 0;

    uint32_t GetRegenerationCurrencyLastUpdatedTime(std::string_view currencyId) const;
    void UpdateHealthPackUpdatedTime(uint32_t timestamp);

    /// It is 0 without a timer and when a pack is due; the server is then asked for that pack.
    int GetTimeToRefillHealthPack();
    /// It is -1 when the bank is full.
    int GetTimeUntilMaxHealthPack();
    /// It is 0 without a timer and -1 when a unit is due.
    int GetTimeToRefillRegenerationCurrency(std::string_view currencyId, int periodInMinutes) const;
    static int GetTimeToRefillFightTickets();

private:
    void AskForDuePack();

    bool isRefreshing = false;
    int64_t nextRefreshTime = 0;
};
