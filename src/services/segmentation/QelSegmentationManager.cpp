#include "services/segmentation/QelSegmentationManager.h"

#include "core/platform/Platform.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"
#include "engine/routines/Waits.h"
#include "engine/scene/World.h"
#include "engine/storage/Preferences.h"
#include "net/transport/JVSettings.h"
#include "services/segmentation/QelRemoteVarsManager.h"

namespace {

constexpr std::string_view userIdPrefsKey = "VQ.PushNotificationService.UserId";

}  // namespace

std::string QelSegmentationVariable::GetValue() const {
    const std::string_view value = Trim(valueFromProvider);
    return value.empty() ? defaultValue : std::string(value);
}

QelSegmentationManager& QelSegmentationManager::Instance() {
    return WorldService<QelSegmentationManager>();
}

QelSegmentationManager::QelSegmentationManager() : segmentationProvider(std::make_unique<QelRemoteVarsManager>()) {}

void QelSegmentationManager::SetProvider(std::unique_ptr<QelSegmentationProvider> provider) {
    segmentationProvider = std::move(provider);
}

void QelSegmentationManager::SetProfileUserId(const std::string& userId) {
    if (userId.empty()) return;
    ForgetUser();
    if (IsUserIdReady() && userId != GetUserId()) userAttributes.clear();
    Preferences::SetString(userIdPrefsKey, userId);
    beginning = World::StartRoutine(Begin(userId));
}

void QelSegmentationManager::ForgetUser() {
    beginning.Stop();
    isServiceRunning = false;
}

std::string QelSegmentationManager::GetUserId() const {
    return Preferences::GetString(userIdPrefsKey);
}

Routine QelSegmentationManager::Begin(std::string userId) {
    const std::string deviceToken = Platform::GetDeviceToken();
    SetUserAttribute("device_token", JsonValue(deviceToken));
    SetUserAttribute("GameVersionName", JsonValue(JVSettings::clientVersion));
    const std::string& environment = JVSettings::SERVER_SUBDOMAIN_NAME;
    SetUserAttribute("Environment", JsonValue(environment.empty() ? "unknown" : environment));
    OnProviderStarting.Raise();
    segmentationProvider->Start(userId, deviceToken);
    const JsonObject sentAttributes = userAttributes;
    segmentationProvider->SetUserAttributes(sentAttributes);

    Outcome outcome = Outcome::Failed;
    co_await Fetch(&outcome);
    isServiceRunning = true;
    if (userAttributes != sentAttributes) segmentationProvider->SetUserAttributes(userAttributes);
    OnVariablesLoaded.Raise();
    OnProviderStarted.Raise(outcome == Outcome::Done);
    for (const auto& send : std::exchange(pendingSends, {})) send();
}

Routine QelSegmentationManager::Fetch(Outcome* outcome) {
    const auto answer = std::make_shared<std::optional<Outcome>>();
    segmentationProvider->ForceContentUpdate(Completion([answer](Outcome how) { *answer = how; }));
    const double limit = World::GetClock().GetRealTime() + fetchTimeLimit;
    while (!*answer && World::GetClock().GetRealTime() < limit) co_await NextFrame();
    if (!*answer) Log::Warning("The segmentation service did not answer; its variables keep their values");
    *outcome = answer->value_or(Outcome::Failed);
}

void QelSegmentationManager::AddVariable(std::string_view name, std::string_view defaultValue) {
    segmentationProvider->AddVariable(name, defaultValue);
}

std::optional<std::string> QelSegmentationManager::GetVariableValue(std::string_view name) const {
    const std::vector<QelSegmentationVariable>& variables = GetAllVariables();
    const auto found = std::ranges::find(variables, name, &QelSegmentationVariable::name);
    return found == variables.end() ? std::nullopt : std::optional(found->GetValue());
}

const std::vector<QelSegmentationVariable>& QelSegmentationManager::GetAllVariables() const {
    return segmentationProvider->GetAllVariables();
}

void QelSegmentationManager::ForceContentUpdate(Completion updated) {
    if (!isServiceRunning) return updated.Fail();
    World::StartRoutine(Update(std::move(updated)));
}

Routine QelSegmentationManager::Update(Completion updated) {
    Outcome outcome = Outcome::Failed;
    co_await Fetch(&outcome);
    if (isServiceRunning) OnVariablesLoaded.Raise();
    updated.Finish(isServiceRunning && outcome == Outcome::Done ? Outcome::Done : Outcome::Failed);
}

void QelSegmentationManager::SetUserAttribute(std::string_view name, JsonValue value) {
    const JsonValue* last = userAttributes.if_contains(name);
    if (last && *last == value) return;
    userAttributes[name] = value;
    if (isServiceRunning) segmentationProvider->SetUserAttributes({{name, std::move(value)}});
}

void QelSegmentationManager::TrackCustomEvent(SegmentationEvent event) {
    SendWhenRunning([this, event = std::move(event)] { segmentationProvider->Track(event); });
}

void QelSegmentationManager::TrackPayment(int amountUsCents, std::string storeSku) {
    SendWhenRunning([this, amountUsCents, sku = std::move(storeSku)] {
        segmentationProvider->TrackPayment(amountUsCents / 100.0, sku);
    });
}

void QelSegmentationManager::SendWhenRunning(std::function<void()> send) {
    if (isServiceRunning) return send();
    pendingSends.push_back(std::move(send));
}
