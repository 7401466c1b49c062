#pragma once

#include <string>
#include <vector>

#include "engine/base/Completion.h"

/// Asks the server for amounts, timers, rank XP and posters, and has it convert and craft. `answered` is done after the
/// reply was applied to the profile; input is blocked until then, unless a comment says otherwise.
class CurrencyManager {
public:
    static void RefreshCurrency(Completion answered = {});
    /// It does not block.
    static void GetCurrency(std::vector<std::string> currencyIds, Completion answered = {});
    static void RefreshAllCurrencyRegenerationTimer(Completion answered = {});
    static void RefreshCurrencyRegenerationTimer(std::vector<std::string> currencyIds, Completion answered = {});
    static void GetPlayerRankXP(Completion answered = {});
    static void GetAllPosters(Completion answered = {});

    /// Buys a conversion package of the store: as it stands, or at its rate for `overrideToAmount` units.
    static void ConvertCurrency(std::string packageId, Completion answered = {}, int overrideToAmount = 0,
                                std::string offerId = {});
    static void CurrencyCraft(std::string recipeId, Completion answered = {});
};
