#pragma once

#include <string>

#include "core/json/Json.h"

// The events that any game has: opening the app, payments, adverts and signing in. Where one takes `extras`, these are
// further parameters, which the event's own keys replace. No event says who the player is: neither a name, nor an age,
// nor an address.
namespace Analytics {

enum class FinishPurchaseResult { Fail, Success, ReceiptFail };
enum class ConnectionType { Social, PlatformId };

/// Amounts are in hundredths of their currency.
struct Payment {
    bool success = false;
    std::string error;
    int amountLocal = 0;
    int amountUs = 0;
    std::string localCurrencyName;
    std::string special;
    std::string specialId;
    std::string storeSku;
    std::string gameSku;
    std::string paymentId;
    std::string context;
};

/// The first call of the process is the cold start; all later ones are returns from the background.
void TrackAppOpen(std::string_view level, JsonObject extras = {});
void TrackReceiveAttributionData(JsonObject attributionData);
void TrackAgeGate(bool isUnderage);
/// The player has agreed to adverts.
void TrackAdsConsent();

void TrackPayment(const Payment& payment, JsonObject extras = {});
void TrackStartPurchase(std::string_view productId, int quantity, JsonObject extras = {});
void TrackFinishPurchase(FinishPurchaseResult result, std::string_view transactionId, JsonObject extras = {});

// The context of an advert is the name of its placement.
void TrackAdSurfaced(std::string_view type, std::string_view context, JsonObject extras = {});
void TrackAdRequested(std::string_view type, std::string_view context, JsonObject extras = {});
void TrackAdArrived(std::string_view type, std::string_view context, JsonObject extras = {});
/// An advert is optional if the player has asked for it.
void TrackAdWatchBegin(bool isOptional, std::string_view type, std::string_view context);
void TrackAdWatchEnd(bool isOptional, std::string_view type, std::string_view context);
/// What the network tells of an advert that it has shown, such as what it pays for that.
void TrackAdRevenue(std::string_view network, const JsonObject& impression);

/// The event says how somebody has signed in, but not who.
void TrackConnect(ConnectionType connection);

}  // namespace Analytics
