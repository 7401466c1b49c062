#include "store/purchase/QelIAPManager.h"

#include "core/json/FieldReaders.h"
#include "engine/scene/ComponentClass.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/StoreRecords.h"
#include "net/transport/JVSettings.h"
#include "profile/account/GRPlayerData.h"
#include "store/offers/OffersDataManager.h"
#include "store/rules/Receipt.h"
#include "store/tables/StoreData.h"

COMPONENT(QelIAPManager);

namespace {

using enum TransactionResultType;

// A payload that cannot be read leaves only the product, which is then taken for its package and this player.
// A package that is not sold by itself stands for its offer.
DeveloperPayload ReadPayload(const Receipt& receipt) {
    if (const auto payload = DeveloperPayload::FromText(receipt.developerPayload)) return *payload;
    const StoreData* package = StoreDataManager::Instance().GetDataByProductID(receipt.productId, false);
    DeveloperPayload payload{.packageId = package ? package->ID : "", .playerId = GRPlayerData::Current().ID};
    const std::vector<OfferPtr>& offers = OffersDataManager::Instance()->GetOffers();
    const auto offer = std::ranges::find(offers, payload.packageId, &OffersData::hardCurrencyPackageID);
    if (package && !package->ShowInCurrencyStore && offer != offers.end()) payload.offerId = (*offer)->ID;
    return payload;
}

TransactionResultType ReadAnswer(std::string_view answer) {
    if (answer == "okay") return Succeeded;
    if (answer == "rejected") return InvalidReceipt;
    return answer == "retry" ? Retry : CommsError;
}

}  // namespace

Routine QelIAPManager::GetProductData(std::vector<std::string> productIds, ProductList* list) {
    PlatformStore::Inventory inventory;
    co_await store->QueryInventory(productIds, &inventory);
    for (const PlatformStore::Purchase& owned : inventory.owned) co_await Recover(owned);
    std::ranges::transform(inventory.details, std::back_inserter(list->products), QelIAPProduct::Of);
    list->error = inventory.error;
}

// What cannot be read stays with the store, and what was cancelled or refunded is only consumed.
Routine QelIAPManager::Recover(PlatformStore::Purchase owned) {
    const std::optional<Receipt> receipt = Receipt::FromText(owned.receipt);
    if (!receipt) co_return;
    if (receipt->state == Receipt::State::Purchased) {
        const DeveloperPayload payload = ReadPayload(*receipt);
        const PendingPurchase purchase{.m_ProductID = receipt->productId,
                                       .m_OfferID = payload.offerId,
                                       .m_PackageID = payload.packageId,
                                       .m_Receipt = owned.receipt,
                                       .m_Signature = owned.signature,
                                       .m_TransactionID = receipt->orderId,
                                       .m_PlayerID = payload.playerId};
        if (!PendingPurchases::Add(purchase)) co_return;
    }
    co_await store->Consume(owned);
}

Routine QelIAPManager::PurchaseProduct(PurchaseResult* result) {
    PendingPurchase& purchase = result->purchase;
    const std::string payload =
        DeveloperPayload{purchase.m_PackageID, purchase.m_OfferID, purchase.m_PlayerID}.ToText();
    PlatformStore::Payment payment;
    co_await store->PurchaseProduct(purchase.m_ProductID, payload, &payment);
    if (payment.result != PlatformStore::Payment::Result::Paid) {
        result->type = payment.result == PlatformStore::Payment::Result::Canceled ? Canceled : Failure;
        result->failReason = payment.error;
        co_return;
    }

    purchase.m_Receipt = payment.purchase.receipt;
    purchase.m_Signature = payment.purchase.signature;
    purchase.m_TransactionID = Receipt::FromText(purchase.m_Receipt).value_or(Receipt()).orderId;
    const bool isSaved = PendingPurchases::Add(purchase);
    paid.Raise(purchase);
    // Until it is on the disk, only the store's own record protects the payment.
    if (isSaved) co_await store->Consume(payment.purchase);
    co_await VerifyAndAwardPurchase(result, true);
}

Routine QelIAPManager::VerifyAndAwardPurchase(PurchaseResult* result, bool isCurrent) {
    PendingPurchase& purchase = result->purchase;
    const auto op = MakeOp(VerifyAndAwardPurchaseRequest{.store = std::string(store->GetStoreId()),
                                                         .productId = purchase.m_ProductID,
                                                         .packageId = purchase.m_PackageID,
                                                         .offerId = purchase.m_OfferID,
                                                         .receipt = purchase.m_Receipt,
                                                         .signature = purchase.m_Signature,
                                                         .isCurrent = isCurrent,
                                                         .bundleId = JVSettings::bundleIdentifier,
                                                         .currencyLocal = purchase.m_CurrencyLocal,
                                                         .amountLocal = purchase.m_AmountLocal,
                                                         .amountUsd = purchase.m_AmountUsd,
                                                         .analyticsId = purchase.m_AnalyticsId});
    op->tellsRefusal = false;
    const auto awardId = std::make_shared<std::optional<std::string>>();
    Event<const YKMessageResponse&>& awarded = YKMultiplayer::Instance()->OnMessage(PurchaseAwardedMessage::type);
    const Callback<const YKMessageResponse&> onAwarded(this, [awardId](const YKMessageResponse& message) {
        if (!message.IsRefusal()) *awardId = message.Read<PurchaseAwardedMessage>().analyticsId;
    });
    awarded.Connect(onAwarded);
    co_await op->SendAndBlock();
    awarded.Disconnect(onAwarded);

    const JsonValue* answer = op->reply.result.if_contains("result");
    result->failReason = answer && answer->is_string() ? std::string(answer->get_string()) : "CommsError";
    result->type = ReadAnswer(result->failReason);
    result->paymentAnalytics = QZUtils::LoadInt(op->reply.result, "server_metrics", 0) < 1;
    result->isFreshAward = awardId->has_value();
    if (!awardId->value_or("").empty()) purchase.m_AnalyticsId = **awardId;
    if (result->type == Succeeded || result->type == InvalidReceipt) PendingPurchases::Remove(purchase);
}
