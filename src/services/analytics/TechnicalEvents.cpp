/*
 * Turns what happens to the program itself into events for the analytics facade: start-up phases,
 * loading times, shown errors, frame rates and kept crashes. The start-up marks, the frame-rate
 * totals and the state of the crash delivery are world services, which the free functions share
 * between calls. A component feeds in frame rates, disconnections and refusals. Kept crash reports
 * are marked as delivered only once the facade has answered that the delivery is done.
 */
#include "services/analytics/TechnicalEvents.h"

#include "core/platform/Platform.h"
#include "core/scene/FPSRecorder.h"
#include "core/time/ServerClock.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/MailRecords.h"
#include "resources/quality/QelLODConfigManager.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/platform/CrashReporter.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace Analytics {

namespace {

/// The marks are in real seconds since the program started. A reload of the app does not reset them.
struct StartupWatch {
    // Empty until the first call of `ReportStartupTime`. Every "total_time" is counted from it.
    std::optional<double> firstMark;
    // The end of the phase before, from which the next "phase_time" is counted.
    double lastMark = 0;
    int64_t initialLoadStart = 0;
};

struct CrashDelivery {
    // True from the moment the kept reports are handed over until the outcome is known.
    bool isUnderWay = false;
};

void Track(std::string name, JsonObject parameters) {
    GRAnalyticsManager::Instance()->TrackEvent(std::move(name), std::move(parameters));
}

void TrackStartupTiming(std::string_view phase, double phaseTime, double totalTime) {
    Track("startup_timing", {{"phase_completed", phase}, {"phase_time", phaseTime}, {"total_time", totalTime}});
}

void TrackClientCrash(const CrashReport& report) {
    Track("client_crash", {{"stacktrace", report.text}, {"time", QZUtils::ToIsoText(report.time)}});
}

/// The server's host and port.
std::string_view GetServerEnvironment(std::string_view url) {
    if (const size_t scheme = url.find("://"); scheme != url.npos) url.remove_prefix(scheme + 3);
    return url.substr(0, url.find('/'));
}

}  // namespace

// The first call sends two events, "START" and its own label, both with zero times. With marks at
// 2.0, 5.5 and 6.0 seconds, the second label has a phase time of 3.5 and a total of 3.5, the third
// 0.5 and 4.0.
void ReportStartupTime(std::string_view label) {
    StartupWatch& watch = WorldService<StartupWatch>();
    const double now = World::GetClock().GetRealTime();
    if (!watch.firstMark) {
        watch = {.firstMark = now, .lastMark = now, .initialLoadStart = QZUtils::EpochTime()};
        TrackStartupTiming("START", 0, 0);
    }
    // `exchange` returns the old mark while it stores the new one, so each phase begins where the
    // last one ended.
    TrackStartupTiming(label, now - std::exchange(watch.lastMark, now), now - *watch.firstMark);
}

int64_t GetInitialLoadStart() {
    return WorldService<StartupWatch>().initialLoadStart;
}

void TrackStartupBPProcessing(std::string_view details) {
    Track("bp_processing", {{"details", details}, {"mem_used", Platform::GetMemoryInUse()}});
}

void TrackLoadingEnds(float seconds, std::string_view loadingType) {
    // The cast drops fractions of a millisecond: 0.0129 seconds are reported as 12.
    Track("loading_ends", {{"load_time_ms", static_cast<int>(seconds * 1000)}, {"loading_type", loadingType}});
}

void TrackErrorNotification(std::string_view type, std::string_view number, std::string_view header,
                            std::string_view message) {
    JsonObject error{{"type", type},
                     {"error_header", header},
                     {"error_message", message},
                     {"error_number", number},
                     {"scene", GetEnumName(SceneFlowManager::GetCurrentScene())}};
    // The bottom bar is asked only in the front end; elsewhere the event has no "menu" field.
    if (SceneFlowManager::InFrontEnd()) error["menu"] = static_cast<int>(Neighbour<IBottomBar>().GetCurrentMenu());
    Track("game_crash", std::move(error));
}

void TrackFramerate(const FrameRateReport& report) {
    Track("framerate", {{"scene", report.scene},
                        {"fps_average", report.average},
                        {"fps_low", report.low},
                        {"fps_high", report.high},
                        {"fps_samples", report.samples},
                        {"fps_stddev", report.standardDeviation}});
    FrameRateTotals& totals = GetFrameRateTotals();
    // The totals start with a lowest value of 0, which would win every comparison, so the first
    // report replaces it instead.
    totals.lowest = totals.count == 0 ? report.low : std::min(totals.lowest, report.low);
    // Divided by the count, this gives the mean of the reports, not of the frames: averages of 60
    // and 30 give 45, however many samples each had.
    totals.sumOfAverages += report.average;
    ++totals.count;
}

FrameRateTotals& GetFrameRateTotals() {
    return WorldService<FrameRateTotals>();
}

void SetCrashReportingCustomMetaData(std::string_view playerId, std::string_view variantId,
                                     std::string_view serverUrl) {
    const Ref<QelLODConfigManager> tiers = QelLODConfigManager::Instance();
    CrashReporter& reporter = CrashReporter::Instance();
    reporter.SetUserMetadata("player_id", playerId);
    reporter.SetUserMetadata("device_id", Platform::GetDeviceToken());
    reporter.SetUserMetadata("variant_id", variantId);
    reporter.SetUserMetadata("server_env", GetServerEnvironment(serverUrl));
    // Version, processor class and quality configuration in one text: "7", a fast processor and
    // "Ultra" give "7.highCPU/Ultra".
    reporter.SetUserMetadata("blueprint_version", fmt::format("{}.{}/{}", Platform::GetClientReleaseVersion(),
                                                              tiers->IsHighCPU() ? "highCPU" : "lowCPU",
                                                              tiers->GetCurrentLODConfig().configName));
}

void TrackKeptCrashReports() {
    // The files stay on disk until the delivery is done, so a second call in the meantime would
    // find and send the same reports again.
    if (std::exchange(WorldService<CrashDelivery>().isUnderWay, true)) return;
    const std::vector<CrashReport> reports = CrashReporter::Instance().GetKeptReports();
    for (const CrashReport& report : reports) TrackClientCrash(report);

    const Ref<GRAnalyticsManager> analytics = GRAnalyticsManager::Instance();
    // The list is captured by value, because the callback may run after this function has
    // returned. It marks exactly the reports that were sent, not those written since.
    analytics->WhenDelivered(Completion(&*analytics, [reports](Outcome outcome) {
        // Cleared before the outcome is looked at, so after a failure a later call can send the
        // files that were kept.
        WorldService<CrashDelivery>().isUnderWay = false;
        if (outcome != Outcome::Done) return;
        for (const CrashReport& report : reports) CrashReporter::Instance().MarkDelivered(report);
    }));
}

}  // namespace Analytics

/// Sits on the facade's object. It passes the frame rates and the server's refusals on, and brings up a crash once the
/// player is in the game.
class TechnicalReporter : public Component {
public:
    void OnCreate() override {
        GetComponent<FPSRecorder>()->reported.Connect(this, Analytics::TrackFramerate);
        HearDispatcher();
    }

    void OnSceneLoaded() override {
        HearDispatcher();
        // Coming back to the front end does not repeat the offer, because the first one moves the
        // unread crash away.
        if (Scenes::GetCurrentName() == SceneFlowManager::GetNameFromScene(SceneFlowManager::Scene::FrontEnd))
            CrashReporter::Instance().OfferLastCrash();
    }

private:
    /// A reload of the app brings another dispatcher.
    void HearDispatcher() {
        YKMultiplayer::Instance()->disconnected.Connect(this, &TechnicalReporter::ReportDisconnection);
        YKMultiplayer::Instance()->refused.Connect(this, &TechnicalReporter::ReportRefusal);
    }

    void ReportDisconnection() {
        Analytics::TrackErrorNotification("server_disconnected", "", "server_disconnected", "");
    }

    /// Only those of letters and of game features, whose types begin with the feature's id and a "/".
    void ReportRefusal(const YKMessageResponse& message) {
        const auto ofMail = {NewMailMessage::type, MailMessage::type, MailClaimedMessage::type};
        if (message.type.find('/') == std::string::npos && std::ranges::count(ofMail, message.type) == 0) return;
        Analytics::TrackErrorNotification("server_response_with_errorcode", std::to_string(message.errorCode),
                                          message.type, "");
    }
};
COMPONENT(TechnicalReporter);
