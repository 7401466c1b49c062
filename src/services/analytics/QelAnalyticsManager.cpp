/*
 * Keeps a list of handlers for each routing key and raises the list of the key that an event is
 * routed by. Subscribing first removes the same handler, so subscribing twice does not deliver an
 * event twice.
 */
#include "services/analytics/QelAnalyticsManager.h"

void QelAnalyticsManager::SubscribeEvent(const std::string& key, const TrackEventDelegate& handler) {
    UnsubscribeEvent(key, handler);
    trackEventHandlers[key].Connect(handler);
}

void QelAnalyticsManager::UnsubscribeEvent(const std::string& key, const TrackEventDelegate& handler) {
    trackEventHandlers[key].Disconnect(handler);
}

void QelAnalyticsManager::Route(const std::string& key, const std::string& name, const JsonObject& parameters) {
    // `find` adds no empty list for a key without subscribers, as `operator[]` would.
    const auto handlers = trackEventHandlers.find(key);
    if (handlers != trackEventHandlers.end()) handlers->second.Raise(name, parameters);
}
