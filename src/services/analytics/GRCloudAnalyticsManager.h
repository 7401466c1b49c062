#pragma once

#include <memory>
#include <mutex>
#include <optional>

#include "core/Singleton.h"
#include "core/time/DateTime.h"
#include "engine/base/Hold.h"
#include "services/analytics/AnalyticsSink.h"
#include "services/analytics/QelAnalyticsManager.h"

/// The game's main analytics sink. It adds the common properties to the events that it subscribes to and gives them
/// to the service's client. It also reports logged errors and the time spent in and out of the game.
class GRCloudAnalyticsManager : public Singleton<GRCloudAnalyticsManager>, public IQelAnalyticsService {
public:
    /// An error that comes with every frame must not fill the file.
    static constexpr int mostErrorsPerMinute = 10;

    /// Another one may be set before the sink starts. It is null after a start that failed.
    std::unique_ptr<AnalyticsSink> client = std::make_unique<FileSink>();

    void Initialize() override;
    void Subscribe(QelAnalyticsManager& hub) override;

    void OnFrame() override;
    void OnDisable() override { errorWatch = {}; }
    void OnProgramPaused() override { TrackVisit(true); }
    void OnProgramResumed() override { TrackVisit(false); }

    /// Sends an event under this name. A feature that reshapes an event first calls this from its own handler.
    void TrackEvent(const std::string& name, const JsonObject& parameters);

private:
    bool IsRunning() const { return isStarted && client; }
    void TrackAppStart(const std::string& name, const JsonObject& parameters);
    void TrackPayment(const std::string& name, const JsonObject& parameters);
    void TrackFinishPurchase(const std::string& name, const JsonObject& parameters);
    void TrackGotAttributionData(const std::string& name, const JsonObject& parameters);
    void TrackVisit(bool isLeaving);
    void NoteError(std::string_view text);

    bool isStarted = false;
    bool hasSentAttribution = false;
    std::optional<DateTime> lastSkewRefreshTime;

    /// Errors may be logged on any thread; they are sent at the next frame.
    std::mutex errorsLock;
    std::vector<std::string> unsentErrors;
    int errorsThisMinute = 0;
    double minuteStart = 0;
    Hold errorWatch;
};
