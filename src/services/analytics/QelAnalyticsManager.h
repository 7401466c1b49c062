#pragma once

#include <map>
#include <string>

#include "core/json/Json.h"
#include "engine/base/Event.h"

/// The analytics hub, which hands each event to the handlers that subscribed to its routing key. The game reports
/// through `GRAnalyticsManager`; only the sinks deal with the hub.
class QelAnalyticsManager {
public:
    /// A handler hears the event's name, which may differ from the key, and its parameters.
    using TrackEventDelegate = Callback<const std::string&, const JsonObject&>;

    /// A handler that is already subscribed under this key moves to the end.
    void SubscribeEvent(const std::string& key, const TrackEventDelegate& handler);
    void UnsubscribeEvent(const std::string& key, const TrackEventDelegate& handler);
    /// A handler that throws is logged and stops neither the others nor the caller.
    void Route(const std::string& key, const std::string& name, const JsonObject& parameters);

private:
    std::map<std::string, Event<const std::string&, const JsonObject&>> trackEventHandlers;
};

/// What a sink implements. Sinks are components of the template "singletons/GRAnalyticsManager" and are started
/// once, when the first player's profile has been loaded.
class IQelAnalyticsService {
public:
    virtual void Initialize() = 0;
    virtual void Subscribe(QelAnalyticsManager& hub) = 0;
};
