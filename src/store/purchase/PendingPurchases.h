#pragma once

#include <string>
#include <vector>

/// One purchase, from its start until the server has said "okay" or "rejected".
struct PendingPurchase {
    std::string m_ProductID;
    std::string m_OfferID;
    std::string m_PackageID;
    // These three come with the payment.
    std::string m_Receipt = {};
    std::string m_Signature = {};
    std::string m_TransactionID = {};
    std::string m_CurrencyLocal = "USD";
    std::string m_AnalyticsId = {};
    /// Both are in cents.
    int m_AmountLocal = 0;
    int m_AmountUsd = 0;
    /// Several accounts may play on one device, and each sends only its own receipts.
    std::string m_PlayerID = {};

    bool operator==(const PendingPurchase&) const = default;
};

/// The purchases that are paid and not yet awarded, oldest first. They lie in the device's preferences, and every
/// operation goes there, so nothing is ever older than the disk.
namespace PendingPurchases {

/// A list that cannot be read is set aside under another key, for somebody to rescue by hand.
std::vector<PendingPurchase> ReadAll();
std::vector<PendingPurchase> ReadOf(std::string_view playerId);
/// Tells whether the purchase is on the disk now. One whose signature is known is not added again.
bool Add(const PendingPurchase& purchase);
void Remove(const PendingPurchase& purchase);

}  // namespace PendingPurchases
