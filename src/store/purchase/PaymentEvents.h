#pragma once

struct PendingPurchase;
struct ProposalContext;
struct PurchaseResult;

// The events of a purchase for money, in the order in which they happen.
namespace Analytics {

void TrackPurchaseStarted(const PendingPurchase& purchase);
/// The store has reported the payment.
void TrackPurchaseAttempt(const PendingPurchase& purchase);
/// Also for a purchase that was sent again.
void TrackPurchaseFinished(const PurchaseResult& result);
/// The payment and its verification, only for the purchase just made.
void TrackPurchaseResult(const PurchaseResult& result);
/// Call it before the player's highest purchase and the offer's stock are brought up to date.
void TrackAward(const PendingPurchase& purchase, const ProposalContext& proposal);

}  // namespace Analytics
