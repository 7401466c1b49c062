// Two small sinks, for the engine's own analytics and for a partner who collects data. The stand-in for each is a file.

#include "core/json/FieldReaders.h"
#include "core/platform/Platform.h"
#include "engine/templates/Fields.h"
#include "net/transport/JVSettings.h"
#include "services/analytics/AnalyticsSink.h"
#include "services/analytics/QelAnalyticsManager.h"
#include "services/platform/IAgeGate.h"

namespace {

// A payment without the flag counts as unpaid, and then neither sink reports it.
bool IsPaid(const JsonObject& payment) {
    return QZUtils::LoadBool(payment, "success", false);
}

// The amount comes in hundredths of the currency, so 499 becomes 4.99. Dividing by 100.0 instead
// of 100 is what keeps the part behind the point.
JsonObject DescribePrice(const JsonObject& payment) {
    return {{"product_id", QZUtils::LoadString(payment, "store_sku", "")},
            {"price", QZUtils::LoadInt(payment, "amount_local") / 100.0},
            {"currency", QZUtils::LoadString(payment, "local_currency_type", noCurrencyCode)}};
}

/// Switches the engine's own analytics on. It hears of app openings, sign-ins and payments only where a template sets
/// `forwardsEvents`, which the game's does not.
class GREngineAnalyticsManager : public Component, public IQelAnalyticsService {
public:
    // Read from the template through `Describe`. `Subscribe` looks at it once, so changing it
    // afterwards neither adds nor removes handlers.
    bool forwardsEvents = false;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, forwardsEvents);
    }

    // The client starts whatever `forwardsEvents` says; the flag decides only about the
    // subscriptions.
    void Initialize() override { client.Start(); }

    void Subscribe(QelAnalyticsManager& hub) override {
        if (!forwardsEvents) return;
        hub.SubscribeEvent("sys.app_open", {this, &GREngineAnalyticsManager::TrackEvent});
        hub.SubscribeEvent("sys.connect", {this, &GREngineAnalyticsManager::TrackConnect});
        hub.SubscribeEvent("sys.iap", {this, &GREngineAnalyticsManager::TrackPayment});
    }

private:
    void TrackEvent(const std::string& name, const JsonObject& parameters) {
        CustomEvent event{.name = name};
        event.AddParameters(parameters);
        client.Record(event);
    }

    // Who signs in is nobody else's business.
    void TrackConnect(const std::string& name, const JsonObject& parameters) {
        // Builds a new object with this one field instead of passing the parameters on, so a field
        // that is added to the sign-in event later stays out as well.
        TrackEvent(name, {{"connection", QZUtils::LoadString(parameters, "connection", "")}});
    }

    // Goes out as "transaction", not under the name that was routed. Unpaid attempts are dropped.
    void TrackPayment(const std::string&, const JsonObject& payment) {
        if (IsPaid(payment)) TrackEvent("transaction", DescribePrice(payment));
    }

    FileSink client{"analytics/engine.jsonl"};
};

/// Tells a partner of installations, sign-ins and purchases, once the player has agreed to adverts. Names, addresses
/// and ages stay out of it.
class GRPartnerDataManager : public Component, public IQelAnalyticsService {
public:
    void Initialize() override {}

    void Subscribe(QelAnalyticsManager& hub) override {
        hub.SubscribeEvent("sys.app_open", {this, &GRPartnerDataManager::TrackSessionStart});
        hub.SubscribeEvent("sys.connect", {this, &GRPartnerDataManager::TrackSocialConnect});
        hub.SubscribeEvent("age_gate", {this, &GRPartnerDataManager::TrackAgeStatus});
        // This key has two handlers, so one consent event leads to both a "start" and an
        // "age_status". They differ in their method, so the second subscription does not replace
        // the first.
        hub.SubscribeEvent("ads_consent", {this, &GRPartnerDataManager::TrackSessionStart});
        hub.SubscribeEvent("ads_consent", {this, &GRPartnerDataManager::TrackAgeStatus});
        hub.SubscribeEvent("receive_attribution_data", {this, &GRPartnerDataManager::TrackGotAttributionData});
        hub.SubscribeEvent("sys.iap", {this, &GRPartnerDataManager::TrackPayment});
    }

private:
    // The handlers pass a name of their own here and ignore the one that the hub hands them, so
    // renaming a game event does not change what the partner receives.
    void Report(std::string name, const JsonObject& parameters) {
        CustomEvent event{.name = std::move(name)};
        event.AddParameters(parameters);
        client.Record(event);
    }

    void TrackSessionStart(const std::string&, const JsonObject&) {
        const std::string& bundle = JVSettings::bundleIdentifier;
        Report("start", {{"user", Platform::GetDeviceToken()},
                         {"app", bundle.substr(bundle.rfind('.') + 1)},
                         {"version", Platform::versionName}});
    }

    // Passes on the network and nothing else of the sign-in. One without a connection is not
    // reported.
    void TrackSocialConnect(const std::string&, const JsonObject& parameters) {
        const std::string connection = QZUtils::LoadString(parameters, "connection", "");
        if (!connection.empty()) Report("social_connect", {{"network", connection}});
    }

    // Asks the age gate at the time of the event and ignores the parameters, which lets it serve
    // both "age_gate" and "ads_consent".
    void TrackAgeStatus(const std::string&, const JsonObject&) {
        Report("age_status", {{"is_minor", Neighbour<IAgeGate>().IsPlayerUnderage()}});
    }

    // Joins network and campaign with a dot only if both are there: "net" and "spring" give
    // "net.spring", "net" alone stays "net", and with neither the install counts as "Organic".
    void TrackGotAttributionData(const std::string&, const JsonObject& parameters) {
        const std::string network = QZUtils::LoadString(parameters, "network", "");
        const std::string campaign = QZUtils::LoadString(parameters, "campaign", "");
        const std::string_view dot = network.empty() || campaign.empty() ? "" : ".";
        const std::string attribution = fmt::format("{}{}{}", network, dot, campaign);
        Report("install", {{"attribution", attribution.empty() ? "Organic" : attribution}});
    }

    void TrackPayment(const std::string&, const JsonObject& payment) {
        if (IsPaid(payment)) Report("purchase", DescribePrice(payment));
    }

    ConsentedSink client{"analytics/partner.jsonl"};
};

}  // namespace

COMPONENT(GREngineAnalyticsManager);
COMPONENT(GRPartnerDataManager);
