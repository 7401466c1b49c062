/*
 * Turns each call into one request record, ties it to the caller's completion with MakeOp and
 * starts the resulting operation. Nothing is kept here between calls. How the operation is
 * started, with Execute, ExecuteQuietly or ExecuteBlocking, is chosen per method.
 */
#include "profile/CurrencyManager.h"

#include "net/protocol/InventoryRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "net/transport/QZServerOp.h"

void CurrencyManager::RefreshCurrency(Completion answered) {
    MakeOp(GetAllCurrencyRequest{}, std::move(answered))->Execute();
}

void CurrencyManager::GetCurrency(std::vector<std::string> currencyIds, Completion answered) {
    MakeOp(GetCurrencyRequest{std::move(currencyIds)}, std::move(answered))->Execute();
}

void CurrencyManager::RefreshAllCurrencyRegenerationTimer(Completion answered) {
    MakeOp(GetAllRegenerationTimersRequest{}, std::move(answered))->ExecuteQuietly();
}

void CurrencyManager::RefreshCurrencyRegenerationTimer(std::vector<std::string> currencyIds, Completion answered) {
    MakeOp(GetRegenerationTimersRequest{std::move(currencyIds)}, std::move(answered))->ExecuteBlocking();
}

void CurrencyManager::GetPlayerRankXP(Completion answered) {
    MakeOp(GetRankXPRequest{}, std::move(answered))->ExecuteBlocking();
}

void CurrencyManager::GetAllPosters(Completion answered) {
    MakeOp(GetAllPostersRequest{}, std::move(answered))->ExecuteBlocking();
}

void CurrencyManager::ConvertCurrency(std::string packageId, Completion answered, int overrideToAmount,
                                      std::string offerId) {
    // A negative amount goes out as 0, which stands for the package as it is: -5 becomes 0 and 250
    // stays 250. Both strings are moved into the request, so neither parameter may be read after
    // this line.
    const ConvertCurrencyRequest request{std::move(packageId), std::max(overrideToAmount, 0), std::move(offerId)};
    MakeOp(request, std::move(answered))->ExecuteBlocking();
}

void CurrencyManager::CurrencyCraft(std::string recipeId, Completion answered) {
    MakeOp(CraftRequest{std::move(recipeId)}, std::move(answered))->ExecuteBlocking();
}
