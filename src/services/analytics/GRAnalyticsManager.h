#pragma once

#include <deque>

#include "core/QelSingleton.h"
#include "engine/base/Completion.h"
#include "services/analytics/QelAnalyticsManager.h"

/// The one object through which the game reports events and keeps the player's user properties. What is reported
/// while no profile is loaded waits, and is replayed in order once one is. It survives a reload of the app.
///
/// An event is a free function in the namespace `Analytics`, in the files of the feature that raises it.
class GRAnalyticsManager : public QelSingleton<GRAnalyticsManager> {
public:
    /// Beyond this many waiting events, the oldest are dropped.
    static constexpr size_t pendingLimit = 1000;

    QelAnalyticsManager hub;

    void OnFrame() override;

    /// True while a player's profile is loaded.
    bool IsReady() const;
    bool IsPending() const { return !pendingEvents.empty() || !pendingProperties.empty(); }

    /// The event is routed by `keyOverride`, or without one by its name.
    void TrackEvent(std::string name, JsonObject parameters = {}, std::string keyOverride = {});
    /// `delivered` is done once the sinks have been given everything that was tracked before this call.
    void WhenDelivered(Completion delivered);

    // User properties are kept in the player's save.
    void SetProperty(std::string name, JsonValue value);
    void ClearProperty(std::string name);
    /// Adds to a number; an absent property counts as 0.
    void UpdateProperty(std::string name, int delta);
    /// Null while no profile is loaded, and for a property that was never set.
    JsonValue GetProperty(std::string_view name) const;

    /// Called after the log-in. It also tells the segmentation, which then fetches this player's variables.
    void SetProfileUserId(const std::string& userId);
    /// Notes the present time in the save, unless a time is there already.
    void StoreFirstPlayTime();

private:
    struct QelAnalyticsEvent {
        std::string name;
        JsonObject parameters;
        std::string key;
    };
    using PropertyChange = std::function<void(JsonObject& properties)>;

    bool MustWait() const { return !areSinksStarted || !IsReady() || IsPending(); }
    void ChangeProperties(PropertyChange change);
    void StartSinks();
    void ProcessPendings();

    bool areSinksStarted = false;
    std::deque<QelAnalyticsEvent> pendingEvents;
    std::vector<PropertyChange> pendingProperties;
    std::vector<Completion> pendingDeliveries;
};
