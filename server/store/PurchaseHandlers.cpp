// Receipts of the platform's store become goods here, each of them once.

#include "engine/base/Log.h"
#include "net/protocol/StoreRecords.h"
#include "server/frame/Handlers.h"
#include "server/frame/ServerConfig.h"
#include "server/profile/StoredPlayer.h"
#include "server/store/PlayerOffers.h"
#include "store/rules/Receipt.h"
#include "store/tables/StoreData.h"

SCHEMA("CREATE TABLE IF NOT EXISTS orders (order_id TEXT PRIMARY KEY, player_id TEXT NOT NULL)");

namespace {

ResultMessage Say(std::string_view result) {
    return {{{"result", result}}};
}

ResultMessage Reject(const Call& call, std::string_view reason) {
    Log::Info("A receipt of {} is rejected: {}", call.playerId, reason);
    return Say("rejected");
}

// A receipt without a payload names only its product, and belongs to the first who presents it.
bool IsPaidFor(const Receipt& receipt, const VerifyAndAwardPurchaseRequest& request, std::string_view playerId) {
    const std::optional<DeveloperPayload> payload = DeveloperPayload::FromText(receipt.developerPayload);
    if (receipt.productId != request.productId) return false;
    return !payload || (payload->playerId == playerId && payload->packageId == request.packageId &&
                        payload->offerId == request.offerId);
}

bool Sells(const StoreData& package, const OffersData* offer, std::string_view productId) {
    if (package.ProductID_Google != productId || package.CurrencyConvertFrom != StoreData::realMoney) return false;
    if (!offer) return !PlayerOffers::IsOnlyForOffers(package);
    const StoreData* own = offer->GetPackage();
    return own && (own == &package || own->ReplacePackageID == package.ID);
}

// The money has been taken, so an offer that has ended or sold out since is delivered all the same.
ResultMessage VerifyAndAwardPurchase(Call& call, const VerifyAndAwardPurchaseRequest& request) {
    if (!Receipt::IsSigned(request.receipt, request.signature, call.config.storeKey))
        return Reject(call, "its signature");
    const std::optional<Receipt> receipt = Receipt::FromText(request.receipt);
    if (!receipt || receipt->orderId.empty() || receipt->state != Receipt::State::Purchased)
        return Reject(call, "no payment");
    if (receipt->bundleId != call.config.bundleIdentifier) return Reject(call, "another program's");
    if (!IsPaidFor(*receipt, request, call.playerId)) return Reject(call, "for something or somebody else");

    StoredPlayer& player = StoredPlayer::Of(call);
    if (const auto awardedTo = call.db.Find("SELECT player_id FROM orders WHERE order_id = ?", {receipt->orderId})) {
        if (*awardedTo != call.playerId) return Reject(call, "somebody else has been awarded it");
        call.Send(AllCurrencyMessage{player.GetAmounts()});
        return Say("okay");
    }

    // The tables may have lost a row by mistake. The client then keeps the receipt until they have it again.
    const StoreData* package = StoreDataManager::Instance().GetData(request.packageId, AllowNull);
    const OffersData* offer = PlayerOffers::FindDefinition(request.offerId);
    if (!package || (!offer && !request.offerId.empty())) return Say("retry");
    if (!Sells(*package, offer, receipt->productId)) return Reject(call, "the wrong product");

    call.db.Run("INSERT INTO orders VALUES (?, ?)", {receipt->orderId, call.playerId});
    const std::string transactionId = player.BeginTransaction("iap", "Buy").id;
    if (offer) {
        PlayerOffers::Of(call).Deliver(*offer);
    } else {
        player.Grant(package->CurrencyConvertTo, package->CurrencyCountTo);
    }
    call.Send(PurchaseAwardedMessage{request.analyticsId.empty() ? transactionId : request.analyticsId});
    return Say("okay");
}
HANDLER(VerifyAndAwardPurchase);

}  // namespace
