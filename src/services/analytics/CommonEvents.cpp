/*
 * Builds the common events as a name with JSON parameters and gives them to GRAnalyticsManager,
 * which routes them or lets them wait. Each public function ends up in Track, the adverts by way
 * of two small helpers. Successful payments and sign-ins are also told to the segmentation
 * directly, without passing through that queue. Sinks find parameters by their key, so a key
 * changed here must change in them too.
 */
#include "services/analytics/CommonEvents.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/segmentation/QelSegmentationManager.h"

namespace Analytics {

namespace {

struct AppOpenings {
    int count = 0;
};

// Own keys are written last and win: extras with "type" set to "a" and an own "type" of "b" send
// "b".
void Track(std::string name, JsonObject extras, const JsonObject& own) {
    for (const auto& [key, value] : own) extras[key] = value;
    GRAnalyticsManager::Instance()->TrackEvent(std::move(name), std::move(extras));
}

void TrackAdvert(std::string name, std::string_view type, std::string_view context, JsonObject extras) {
    Track(std::move(name), std::move(extras), {{"type", type}, {"context_of_offer", context}});
}

// Here the type goes under "ad_type", while TrackAdvert uses "type". The milestone for the first
// advert watched compares "ad_type".
void TrackAdWatch(std::string name, bool isOptional, std::string_view type, std::string_view context) {
    Track(std::move(name), {}, {{"is_optional", isOptional}, {"ad_type", type}, {"context_of_offer", context}});
}

}  // namespace

void TrackAppOpen(std::string_view level, JsonObject extras) {
    // The count is read before it is raised: the first call sees 0 and is cold, the second sees 1
    // and is warm.
    const bool isWarmStart = WorldService<AppOpenings>().count++ > 0;
    Track("sys.app_open", std::move(extras), {{"level", level}, {"is_warm_start", isWarmStart}});
}

void TrackReceiveAttributionData(JsonObject attributionData) {
    Track("receive_attribution_data", std::move(attributionData), {});
}

void TrackAgeGate(bool isUnderage) {
    Track("age_gate", {}, {{"underage", isUnderage}});
}

void TrackAdsConsent() {
    Track("ads_consent", {}, {});
}

void TrackPayment(const Payment& payment, JsonObject extras) {
    Track("sys.iap", std::move(extras),
          {{"context", payment.context},
           {"payment_id", payment.paymentId},
           {"success", payment.success},
           {"error", payment.error},
           {"amount_local", payment.amountLocal},
           {"amount_us", payment.amountUs},
           {"local_currency_type", payment.localCurrencyName},
           {"special", payment.special},
           {"special_id", payment.specialId},
           {"store_sku", payment.storeSku},
           {"game_sku", payment.gameSku}});
    // Runs at once, even when the event above has to wait for a profile.
    if (payment.success) QelSegmentationManager::Instance().TrackPayment(payment.amountUs, payment.storeSku);
}

void TrackStartPurchase(std::string_view productId, int quantity, JsonObject extras) {
    Track("start_purchase", std::move(extras), {{"productId", productId}, {"quantity", quantity}});
}

void TrackFinishPurchase(FinishPurchaseResult result, std::string_view transactionId, JsonObject extras) {
    // The result travels as its number: Fail 0, Success 1, ReceiptFail 2. The cloud sink casts it
    // back, so reordering the enum changes what recorded numbers mean.
    Track("finish_purchase", std::move(extras),
          {{"resultCode", static_cast<int>(result)}, {"transactionId", transactionId}});
}

void TrackAdSurfaced(std::string_view type, std::string_view context, JsonObject extras) {
    TrackAdvert("ad_surfaced", type, context, std::move(extras));
}

void TrackAdRequested(std::string_view type, std::string_view context, JsonObject extras) {
    TrackAdvert("ad_request", type, context, std::move(extras));
}

void TrackAdArrived(std::string_view type, std::string_view context, JsonObject extras) {
    TrackAdvert("ad_arrived", type, context, std::move(extras));
}

void TrackAdWatchBegin(bool isOptional, std::string_view type, std::string_view context) {
    TrackAdWatch("ad_start", isOptional, type, context);
}

void TrackAdWatchEnd(bool isOptional, std::string_view type, std::string_view context) {
    TrackAdWatch("ad_end", isOptional, type, context);
}

void TrackAdRevenue(std::string_view network, const JsonObject& impression) {
    // The impression becomes one JSON text under "payload", so its keys cannot clash with
    // "source".
    Track("ad_revenue", {}, {{"source", network}, {"payload", WriteJson(impression)}});
}

void TrackConnect(ConnectionType connection) {
    // The milestone table compares with the exact text "Social".
    const JsonObject parameters{{"connection", connection == ConnectionType::Social ? "Social" : "Platform Id"}};
    Track("sys.connect", parameters, {});
    QelSegmentationManager::Instance().TrackCustomEvent({.name = "connect", .parameters = parameters});
}

}  // namespace Analytics
