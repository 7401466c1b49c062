/*
 * Holds back events and property changes until a profile is loaded and the sinks are started, then
 * passes events to the hub and changes to the player's save. OnFrame drives this: it starts the
 * sinks once and replays what waits. After that, calls take effect directly for as long as nothing
 * is pending.
 */
#include "services/analytics/GRAnalyticsManager.h"

#include "core/json/FieldReaders.h"
#include "core/time/ServerClock.h"
#include "profile/PlayerInfoScript.h"
#include "profile/account/GRPlayerData.h"
#include "services/analytics/AnalyticsTime.h"
#include "services/segmentation/QelSegmentationManager.h"

COMPONENT(GRAnalyticsManager);

namespace {

/// None while no profile is loaded.
JsonObject* FindSavedProperties() {
    const bool isLoaded = PlayerInfoScript::Instance() && PlayerInfoScript::IsReady();
    return isLoaded ? &GRPlayerData::Current().analyticsProperties : nullptr;
}

}  // namespace

void GRAnalyticsManager::OnFrame() {
    if ((areSinksStarted && !IsPending()) || !IsReady()) return;
    // The sinks must subscribe before the replay, or the waiting events would be routed past them.
    if (!areSinksStarted) StartSinks();
    ProcessPendings();
}

bool GRAnalyticsManager::IsReady() const {
    return FindSavedProperties() != nullptr;
}

void GRAnalyticsManager::TrackEvent(std::string name, JsonObject parameters, std::string keyOverride) {
    std::string key = keyOverride.empty() ? name : std::move(keyOverride);
    // MustWait is also true while older entries are pending, so a new event queues behind them and
    // order is kept.
    if (!MustWait()) return hub.Route(key, name, parameters);

    if (pendingEvents.size() == pendingLimit) pendingEvents.pop_front();
    pendingEvents.push_back({std::move(name), std::move(parameters), std::move(key)});
}

void GRAnalyticsManager::WhenDelivered(Completion delivered) {
    // Waiting property changes do not delay the completion; only events do.
    if (pendingEvents.empty()) return delivered.Done();
    pendingDeliveries.push_back(std::move(delivered));
}

void GRAnalyticsManager::SetProperty(std::string name, JsonValue value) {
    ChangeProperties([name = std::move(name), value = std::move(value)](JsonObject& saved) { saved[name] = value; });
}

void GRAnalyticsManager::ClearProperty(std::string name) {
    ChangeProperties([name = std::move(name)](JsonObject& saved) { saved.stable_erase(name); });
}

void GRAnalyticsManager::UpdateProperty(std::string name, int delta) {
    ChangeProperties([name = std::move(name), delta](JsonObject& saved) {
        // The sum is formed when the change runs, so waiting deltas add up: 2 and then 3 on an
        // absent property give 5.
        const int64_t sum = QZUtils::LoadLong(saved, name) + delta;
        saved[name] = sum;
    });
}

JsonValue GRAnalyticsManager::GetProperty(std::string_view name) const {
    const JsonObject* saved = FindSavedProperties();
    const JsonValue* value = saved ? saved->if_contains(name) : nullptr;
    return value ? *value : JsonValue();
}

void GRAnalyticsManager::SetProfileUserId(const std::string& userId) {
    SetProperty("sys.user_id", JsonValue(userId));
    QelSegmentationManager::Instance().SetProfileUserId(userId);
}

void GRAnalyticsManager::StoreFirstPlayTime() {
    // The time is taken now, not when the change runs, so waiting does not shift it.
    ChangeProperties([now = Analytics::FormatTime(QZUtils::ServerTimeUtc())](JsonObject& saved) {
        saved.emplace("first_play_time", now);
    });
}

void GRAnalyticsManager::ChangeProperties(PropertyChange change) {
    JsonObject* saved = FindSavedProperties();
    // Applying a change ahead of waiting ones would let an older value overwrite a newer one.
    if (saved && pendingProperties.empty()) return change(*saved);
    pendingProperties.push_back(std::move(change));
}

void GRAnalyticsManager::StartSinks() {
    for (const auto& sink : GetObject().GetComponents<IQelAnalyticsService>()) {
        Guarded(this, "Starting an analytics sink", [&] {
            sink->Initialize();
            sink->Subscribe(hub);
        });
    }
    areSinksStarted = true;
}

// The properties come first, because the sinks add some of them to every event.
void GRAnalyticsManager::ProcessPendings() {
    for (const PropertyChange& change : std::exchange(pendingProperties, {}))
        Guarded(this, "A change of a user property", [&] { change(*FindSavedProperties()); });
    while (!pendingEvents.empty()) {
        // Taken off the queue before routing, because a handler may track another event. If others
        // still wait, that one joins the end and is sent by this same loop.
        const QelAnalyticsEvent event = std::move(pendingEvents.front());
        pendingEvents.pop_front();
        hub.Route(event.key, event.name, event.parameters);
    }
    for (const Completion& delivered : std::exchange(pendingDeliveries, {})) delivered.Done();
}
