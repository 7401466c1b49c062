#pragma once

#include <string>
#include <vector>

#include "net/api/MessageCallback.h"

/// Asks the server for amounts, timers, rank XP and posters, and has it convert and craft. A callback runs after the
/// reply was applied to the profile; input is blocked until then, unless a comment says otherwise.
class CurrencyManager {
public:
    static void RefreshCurrency(MessageCallback callback = {});
    /// It does not block.
    static void GetCurrency(std::vector<std::string> currencyIds, MessageCallback callback = {});
    static void RefreshAllCurrencyRegenerationTimer(MessageCallback callback = {});
    static void RefreshCurrencyRegenerationTimer(std::vector<std::string> currencyIds, MessageCallback callback = {});
    static void GetPlayerRankXP(MessageCallback callback = {});
    static void GetAllPosters(MessageCallback callback = {});

    /// Buys a conversion package of the store: as it stands, or at its rate for `overrideToAmount` units.
    static void ConvertCurrency(std::string packageId, MessageCallback callback = {}, int overrideToAmount = 0,
                                std::string offerId = {});
    static void CurrencyCraft(std::string recipeId, MessageCallback callback = {});
};
