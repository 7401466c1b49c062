/*
 * The main sink: it passes on, renames or reshapes routed events, adds the common properties and
 * records them with the client. Initialize has to run before Subscribe; if the client fails to
 * start it is dropped, and the sink goes on without it. All handlers end in TrackEvent, which is
 * the one place that records. Logged errors take a separate path: NoteError collects them under a
 * lock, and OnFrame sends them.
 */
#include "services/analytics/GRCloudAnalyticsManager.h"

#include "core/json/FieldReaders.h"
#include "core/time/ServerClock.h"
#include "core/util/Strings.h"
#include "engine/base/LoggedErrors.h"
#include "engine/scene/World.h"
#include "net/transport/Session.h"
#include "resources/quality/DeviceInfo.h"
#include "resources/quality/QelLODManager.h"
#include "services/analytics/AnalyticsTime.h"
#include "services/analytics/CommonEvents.h"
#include "services/analytics/CommonProperties.h"
#include "services/platform/CrashReporter.h"
#include "services/platform/IAgeGate.h"
#include "services/platform/IPlatformIdentity.h"
#include "services/segmentation/QelSegmentationManager.h"

COMPONENT(GRCloudAnalyticsManager);

namespace {

/// The events routed by these keys are sent as they are. An event of a new kind is tracked with the key "default".
// clang-format off
constexpr std::string_view passThroughKeys[] = {
    "default", "sys.chat", "start_purchase", "character_progression", "upgrade_character_ability", "mission", "offer",
    "initial_load_time", "framerate", "startup_timing", "bp_processing", "ad_start", "ad_end", "infinite_hearts",
    "loading_ends", "gacha_open", "client_crash", "game_crash", "battle_sim", "nav_actions", "upgradable_entity",
    "tutorial_step_starts", "tutorial_step_ends", "level_loading", "boost", "session_ends", "rbe", "segmentvars",
    "piggybank"};
// clang-format on

/// How the events of one routing key are renamed for the service.
struct Translation {
    // With one name given, the parameter keeps it: {"quantity"} is sent as "quantity", while
    // {"trans_type", "type"} is sent as "type".
    struct Parameter {
        std::string_view name;
        std::string_view sentAs = name;
    };

    std::string key;
    std::string sentAs;
    /// Only these are sent. An empty list sends them all.
    std::vector<Parameter> parameters = {};

    JsonObject Apply(const JsonObject& all) const {
        if (parameters.empty()) return all;
        JsonObject sent;
        for (const Parameter& parameter : parameters) {
            // A listed parameter that the event lacks is skipped, not sent as null. With the
            // advert list, "type" goes out as "ad_type" and an unlisted extra is dropped.
            if (const JsonValue* value = all.if_contains(parameter.name)) sent[parameter.sentAs] = *value;
        }
        return sent;
    }
};

std::vector<Translation> ListTranslations() {
    // Renaming "type" here gives these three events the same "ad_type" key that "ad_start" and
    // "ad_end" already carry.
    const std::vector<Translation::Parameter> advert = {{"type", "ad_type"}, {"context_of_offer"}};
    return {
        {"sys.connect", "player_info"},
        {"age_gate", "age_gate"},
        {"ad_surfaced", "ad_surfaced", advert},
        {"ad_request", "ad_request", advert},
        {"ad_arrived", "ad_arrived", advert},
        {"level_up_player", "player_level_ups", {{"level", "new_level"}, {"previous_level"}, {"timebetweenlevelup"}}},
        {"sys.transaction",
         "economy_transactions",
         {{"transaction_id"},
          {"trans_type", "type"},
          {"trans_desc", "subtype"},
          {"subtype_id"},
          {"item_id"},
          {"quantity"}}},
        {"alliance", "guild"},
        {"funnel.ftue", "tutorial_step_ends"},
    };
}

/// The game server tells the country at the log-in. Which laws hold for the player can depend on it.
void SetCountry() {
    const Ref<Session> session = Session::FindInstance();
    // Without a session, or with a code that begins with '-', the attribute is left as it was.
    if (session && !session->countryCode.starts_with('-'))
        QelSegmentationManager::Instance().SetUserAttribute("country_code", JsonValue(session->countryCode));
}

// Reshapes a "sys.iap" event into a purchase record. The quantity, the store type and the
// transaction id are not among that event's own keys, so they can only come from the extras its
// caller gave.
JsonObject DescribeMonetization(const JsonObject& payment) {
    std::string currency = QZUtils::LoadString(payment, "local_currency_type", "");
    // A currency of nothing but spaces counts as missing too.
    if (Trim(currency).empty()) currency = noCurrencyCode;
    std::string transactionId = QZUtils::LoadString(payment, "transactionId", "");
    // Either spelling of the key is accepted; "transactionId" wins if both are filled.
    if (transactionId.empty()) transactionId = QZUtils::LoadString(payment, "transaction_id", "");
    // Hundredths become units: 1299 with the currency "EUR" gives 12.99 and the formatted price
    // "EUR12.99".
    const double price = QZUtils::LoadInt(payment, "amount_local") / 100.0;
    return {{"quantity", QZUtils::LoadInt(payment, "quantity", 1)},
            {"item_price", price},
            {"product_id", QZUtils::LoadString(payment, "store_sku")},
            {"formatted_item_price", fmt::format("{}{}", currency, price)},
            {"store", QZUtils::LoadString(payment, "type", "")},
            {"transaction_id", transactionId},
            {"currency", currency}};
}

}  // namespace

void GRCloudAnalyticsManager::Initialize() {
    try {
        client->Start();
    } catch (const std::exception& error) {
        // The exception stops here, so the error watch and the country are still set up and the
        // caller can go on to Subscribe.
        client = nullptr;
        CrashReporter::Instance().ReportError("Analytics Initialize Failure", error.what());
    }
    isStarted = true;
    errorWatch = WatchLoggedErrors([this](std::string_view text) { NoteError(text); });
    SetCountry();
}

void GRCloudAnalyticsManager::Subscribe(QelAnalyticsManager& hub) {
    // A key belongs either in this list or among the translations. Each subscription sends, so a
    // key in both would send its events twice.
    for (const std::string_view key : passThroughKeys)
        hub.SubscribeEvent(std::string(key), {this, &GRCloudAnalyticsManager::TrackEvent});
    for (const Translation& translation : ListTranslations()) {
        // The translation is captured by copy because the list is a temporary that is gone after
        // the loop, while the handler lives on.
        const auto send = [this, translation](const std::string&, const JsonObject& parameters) {
            TrackEvent(translation.sentAs, translation.Apply(parameters));
        };
        hub.SubscribeEvent(translation.key, {this, send});
    }
    hub.SubscribeEvent("sys.app_open", {this, &GRCloudAnalyticsManager::TrackAppStart});
    hub.SubscribeEvent("sys.iap", {this, &GRCloudAnalyticsManager::TrackPayment});
    hub.SubscribeEvent("finish_purchase", {this, &GRCloudAnalyticsManager::TrackFinishPurchase});
    hub.SubscribeEvent("receive_attribution_data", {this, &GRCloudAnalyticsManager::TrackGotAttributionData});
}

void GRCloudAnalyticsManager::TrackEvent(const std::string& name, const JsonObject& parameters) {
    // Checked before anything is gathered or the client is touched, as the client may be null
    // after a failed start.
    if (!IsRunning()) return;
    CustomEvent event{.name = name};
    event.AddParameters(Analytics::GetCommonProps());
    event.AddParameters(parameters);
    client->Record(event);
}

void GRCloudAnalyticsManager::TrackAppStart(const std::string&, const JsonObject& parameters) {
    const DeviceInfo& device = WorldService<DeviceInfo>();
    // `at` throws if the key is absent, so an event routed as "sys.app_open" must carry
    // "is_warm_start", as TrackAppOpen sees to.
    TrackEvent("session_starts", {{"is_from_background", parameters.at("is_warm_start")},
                                  {"games_service_id", Neighbour<IPlatformIdentity>().GetPlatformID()},
                                  {"asset_bundle", QelLODManager::GetHiLowResFolderName()},
                                  {"system_memory", device.memoryMB},
                                  {"gpu_name", device.hasGraphicsCard ? "Graphics card" : "Software"}});
}

void GRCloudAnalyticsManager::TrackPayment(const std::string&, const JsonObject& parameters) {
    if (!QZUtils::LoadBool(parameters, "success", false)) return TrackEvent("payment_failure", parameters);
    // A success sends two events: the reshaped purchase and then the payment with its parameters
    // unchanged. A failure sends just one.
    TrackEvent("_monetization.purchase", DescribeMonetization(parameters));
    TrackEvent("payment_success", parameters);
}

void GRCloudAnalyticsManager::TrackFinishPurchase(const std::string&, const JsonObject& parameters) {
    switch (static_cast<Analytics::FinishPurchaseResult>(QZUtils::LoadInt(parameters, "resultCode"))) {
    case Analytics::FinishPurchaseResult::Success: return TrackEvent("purchase_success", parameters);
    case Analytics::FinishPurchaseResult::ReceiptFail: return TrackEvent("purchase_receipt_fail", parameters);
    // Takes Fail and also any number outside the enum.
    default: return TrackEvent("purchase_fail", parameters);
    }
}

void GRCloudAnalyticsManager::TrackGotAttributionData(const std::string&, const JsonObject& parameters) {
    // The flag is set by the same step that tests it, so this object sends attribution data at
    // most once, however often it arrives.
    if (std::exchange(hasSentAttribution, true)) return;
    JsonObject attribution = parameters;
    if (Neighbour<IAgeGate>().IsPlayerUnderage()) attribution.erase("adid");
    TrackEvent("attribution_data", attribution);
}

// Measures the stretch that has just ended, so leaving reports foreground time and returning
// reports background time. If the player returns at 12:00:00, leaves at 12:05:30 and is back at
// 12:06:00, the leaving event carries 330 seconds and the next one 30. The first call has no
// earlier time and reports 0.
void GRCloudAnalyticsManager::TrackVisit(bool isLeaving) {
    const DateTime now = QZUtils::ServerTimeUtc();
    const auto seconds = std::chrono::duration_cast<std::chrono::seconds>(now - lastSkewRefreshTime.value_or(now));
    // Noted even when nothing is sent, so the next stretch is still measured from this switch.
    lastSkewRefreshTime = now;
    if (!IsRunning()) return;
    client->SetPaused(isLeaving);
    TrackEvent(isLeaving ? "background_visits" : "foreground_visits",
               {{isLeaving ? "foreground_time" : "background_time", seconds.count()},
                {"last_skew_refresh_time", Analytics::FormatTime(now)}});
}

void GRCloudAnalyticsManager::NoteError(std::string_view text) {
    const std::scoped_lock lock(errorsLock);
    // Errors over the limit are dropped, not put off. This also bounds the loop in which sending
    // an error logs another one.
    if (errorsThisMinute == mostErrorsPerMinute) return;
    ++errorsThisMinute;
    unsentErrors.emplace_back(text);
}

void GRCloudAnalyticsManager::OnFrame() {
    std::unique_lock lock(errorsLock);
    if (const double now = World::GetClock().GetRealTime(); now >= minuteStart + 60) {
        // The next minute counts from this frame, not from a fixed grid: if the last began at 0
        // and this frame comes at 75, the count is next cleared at 135 or later.
        minuteStart = now;
        errorsThisMinute = 0;
    }
    // Emptying the list under the lock means that errors logged during the sending below are
    // collected for a later frame.
    const std::vector<std::string> errors = std::exchange(unsentErrors, {});
    lock.unlock();  // sending may log the next error
    for (const std::string& error : errors)
        TrackEvent("app_error", {{"condition", error}, {"source", "client"}, {"type", "Error"}});
}
