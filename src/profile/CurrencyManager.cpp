#include "profile/CurrencyManager.h"

#include "net/protocol/InventoryRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "net/transport/QZServerOp.h"

void CurrencyManager::RefreshCurrency(MessageCallback callback) {
    MakeOp(GetAllCurrencyRequest{}, std::move(callback))->Execute();
}

void CurrencyManager::GetCurrency(std::vector<std::string> currencyIds, MessageCallback callback) {
    MakeOp(GetCurrencyRequest{std::move(currencyIds)}, std::move(callback))->Execute();
}

void CurrencyManager::RefreshAllCurrencyRegenerationTimer(MessageCallback callback) {
    MakeOp(GetAllRegenerationTimersRequest{}, std::move(callback))->ExecuteQuietly();
}

void CurrencyManager::RefreshCurrencyRegenerationTimer(std::vector<std::string> currencyIds, MessageCallback callback) {
    MakeOp(GetRegenerationTimersRequest{std::move(currencyIds)}, std::move(callback))->ExecuteBlocking();
}

void CurrencyManager::GetPlayerRankXP(MessageCallback callback) {
    MakeOp(GetRankXPRequest{}, std::move(callback))->ExecuteBlocking();
}

void CurrencyManager::GetAllPosters(MessageCallback callback) {
    MakeOp(GetAllPostersRequest{}, std::move(callback))->ExecuteBlocking();
}

void CurrencyManager::ConvertCurrency(std::string packageId, MessageCallback callback, int overrideToAmount,
                                      std::string offerId) {
    const ConvertCurrencyRequest request{std::move(packageId), std::max(overrideToAmount, 0), std::move(offerId)};
    MakeOp(request, std::move(callback))->ExecuteBlocking();
}

void CurrencyManager::CurrencyCraft(std::string recipeId, MessageCallback callback) {
    MakeOp(CraftRequest{std::move(recipeId)}, std::move(callback))->ExecuteBlocking();
}
