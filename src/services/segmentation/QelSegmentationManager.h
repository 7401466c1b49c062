#pragma once

#include <memory>
#include <optional>

#include "engine/base/Event.h"
#include "engine/routines/Routine.h"
#include "services/segmentation/QelSegmentationProvider.h"

/// Stands between the game and the segmentation provider: it has the player's variables fetched after the log-in,
/// and holds back attributes and events until then. It survives a reload of the app.
class QelSegmentationManager : public Object {
public:
    /// After so many real seconds without an answer, the game goes on with the values that it has.
    static constexpr double fetchTimeLimit = 4.5;

    /// Raised after a log-in, before the variables are fetched. This is the time to register them.
    Event<> OnProviderStarting;
    /// Raised when the first fetch after a log-in has ended, with whether it succeeded.
    Event<bool> OnProviderStarted;
    /// Raised whenever a fetch has ended, however it did.
    Event<> OnVariablesLoaded;

    static QelSegmentationManager& Instance();
    /// The provider is the local stand-in unless another one is set before the log-in.
    QelSegmentationManager();
    ~QelSegmentationManager() override { Retire(); }
    void SetProvider(std::unique_ptr<QelSegmentationProvider> provider);

    /// Starts the provider for the player who has just logged in.
    void SetProfileUserId(const std::string& userId);
    /// Called when the session ends. Nothing is fetched until the next log-in, which may be another player's.
    void ForgetUser();
    /// The id of the last player who logged in on this device, also in an earlier run.
    std::string GetUserId() const;
    bool IsUserIdReady() const { return !GetUserId().empty(); }

    /// True from the end of the first fetch after a log-in until the session ends.
    bool IsServiceRunning() const { return isServiceRunning; }
    bool AreVariablesLoaded() const { return isServiceRunning; }
    bool IsContentDownloaded() const { return isServiceRunning; }

    void AddVariable(std::string_view name, std::string_view defaultValue);
    /// None for a name that was not registered.
    std::optional<std::string> GetVariableValue(std::string_view name) const;
    const std::vector<QelSegmentationVariable>& GetAllVariables() const;
    /// `updated` is always answered. It fails while the service is not running, and when the provider does.
    void ForceContentUpdate(Completion updated = {});

    /// A value that equals the last one is not sent again; the number 5 and the text "5" differ.
    void SetUserAttribute(std::string_view name, JsonValue value);
    void TrackCustomEvent(SegmentationEvent event);
    void TrackPayment(int amountUsCents, std::string storeSku);

private:
    Routine Begin(std::string userId);
    Routine Fetch(Outcome* outcome);
    Routine Update(Completion updated);
    void SendWhenRunning(std::function<void()> send);

    std::unique_ptr<QelSegmentationProvider> segmentationProvider;
    bool isServiceRunning = false;
    RoutineHandle beginning;
    JsonObject userAttributes;
    std::vector<std::function<void()>> pendingSends;
};
